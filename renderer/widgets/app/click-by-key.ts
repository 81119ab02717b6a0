import type { KeyboardEvent } from 'react'

/** The keys of a button, for clickable rows that hold controls of their own and so cannot be one. */
export function clickByKey(event: KeyboardEvent<HTMLElement>): void {
  const isOwn = event.target === event.currentTarget
  if (!isOwn || (event.key !== 'Enter' && event.key !== ' ')) return
  event.preventDefault()
  event.currentTarget.click()
}
