import { useWindowSize } from '../../hooks/hooks.ts'

interface ResponsiveColumn {
  /** A CSS width, or a number of twelfths of the window's width. */
  width: string | number
  /** Columns of priority 0 are always visible, those of priority 2 only in wide windows. */
  prioritize: number
}

const DEFAULT_WINDOW_WIDTH = 1440

function getLowestPriority(windowWidth: number): number {
  if (windowWidth >= 1461) return Infinity
  return windowWidth >= 1140 ? 1 : 0
}

/** Which columns fit into the window, and how wide each one is. */
export function useResponsiveColumnWidths(columns: readonly ResponsiveColumn[]) {
  const windowWidth = useWindowSize().width ?? DEFAULT_WINDOW_WIDTH
  const lowestPriority = getLowestPriority(windowWidth)
  return columns.map(({ width, prioritize }) => ({
    width: typeof width === 'string' ? width : `${(windowWidth / 12) * width}px`,
    isDisplay: prioritize <= lowestPriority,
  }))
}
