import type { RefObject } from 'react'

/** Number of rows before the given page. Pages count from 1. */
export const countOffset = (page: number, pageSize: number): number => (page > 1 ? pageSize * (page - 1) : 0)

type ElementReference = RefObject<Element | null>

/**
 * Whether half of the loading row at the end of a list has scrolled into view. An endless list then loads its next
 * page. Undefined while either element is missing.
 */
export function isLoadingItemInView(
  container: ElementReference,
  loadingItem: ElementReference,
): boolean | undefined {
  if (!container.current || !loadingItem.current) return undefined
  const { bottom, height } = loadingItem.current.getBoundingClientRect()
  return bottom - height / 2 <= container.current.getBoundingClientRect().bottom
}
