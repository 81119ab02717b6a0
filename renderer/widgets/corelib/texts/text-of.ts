import type { ReactNode } from 'react'

/** The text of content that consists of strings and numbers. Elements are left out. */
export function textOf(content: ReactNode): string {
  if (typeof content === 'string' || typeof content === 'number') return String(content)
  return Array.isArray(content) ? content.map(textOf).join('') : ''
}
