import './search-input-navigator.css'
import type { ReactNode } from 'react'

export const HighlightMatchColor = { default: 'matchDefault', active: 'matchActive' } as const
export type HighlightMatchColor = (typeof HighlightMatchColor)[keyof typeof HighlightMatchColor]

const escapePattern = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** Finds every place where a text holds the query, whatever the case. */
export const searchPattern = (query: string): RegExp => new RegExp(`(${escapePattern(query)})`, 'gi')

/**
 * Marks every place where the text holds the query, whatever the case. Matches stand at the odd positions: what
 * lies between them counts too, also when it is empty.
 */
export function highlightText(
  text: string,
  query: string,
  getColor: (position: number) => string,
): ReactNode[] {
  if (query === '') return [text]
  const pieces = text.split(searchPattern(query))
  return pieces.map((piece, position) => {
    if (position % 2 === 0) return piece
    return (
      <mark key={position} className={`matchMark ${getColor(position)}`}>
        {piece}
      </mark>
    )
  })
}
