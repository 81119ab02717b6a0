import './cut-texts.css'
import { Children } from 'react'
import type { ReactNode } from 'react'

const isPlain = (child: unknown): child is string | number =>
  typeof child === 'string' || typeof child === 'number'

/**
 * Wraps each run of plain text in its own span, so that the text can end in an ellipsis while the icons beside it keep
 * their size.
 */
export function canBeCut(content: ReactNode): ReactNode {
  const parts: ReactNode[] = []
  let words = ''
  const endWords = () => {
    if (words)
      parts.push(
        <span key={parts.length} className="cutText">
          {words}
        </span>,
      )
    words = ''
  }
  for (const child of Children.toArray(content)) {
    if (isPlain(child)) {
      words += child
      continue
    }
    endWords()
    parts.push(child)
  }
  endWords()
  return parts
}
