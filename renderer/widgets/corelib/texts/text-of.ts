import type { ReactNode } from 'react'

/** The plain text of a content made of texts and numbers; elements have none. */
export function textOf(content: ReactNode): string {
  if (typeof content === 'string' || typeof content === 'number') return String(content)
  return Array.isArray(content) ? content.map(textOf).join('') : ''
}
