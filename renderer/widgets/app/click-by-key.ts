import type { KeyboardEvent } from 'react'

/**
 * Makes Enter and the space bar click a row. For clickable rows that contain controls, and therefore cannot be
 * buttons.
 */
export function clickByKey(event: KeyboardEvent<HTMLElement>): void {
  const isOwn = event.target === event.currentTarget
  if (!isOwn || (event.key !== 'Enter' && event.key !== ' ')) return
  event.preventDefault()
  event.currentTarget.click()
}
