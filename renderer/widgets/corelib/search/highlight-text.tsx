import './search-input-navigator.css'
import type { ReactNode } from 'react'

export const HighlightMatchColor = { default: 'matchDefault', active: 'matchActive' } as const
export type HighlightMatchColor = (typeof HighlightMatchColor)[keyof typeof HighlightMatchColor]

const escapePattern = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** Matches every occurrence of the query, ignoring case. */
export const searchPattern = (query: string): RegExp => new RegExp(`(${escapePattern(query)})`, 'gi')

/**
 * Highlights every occurrence of the query, ignoring case. `position` is the index of the piece after splitting the
 * text: matches have the odd numbers, because the text between them counts even when it is empty.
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
