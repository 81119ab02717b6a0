import { useWindowSize } from '../../hooks/hooks.ts'

interface ResponsiveColumn {
  /** A CSS width, or how many twelfths of the window the column takes. */
  width: string | number
  /** Columns of priority 0 show at every width, those of 2 in wide windows only. */
  prioritize: number
}

const DEFAULT_WINDOW_WIDTH = 1440

function getLowestPriority(windowWidth: number): number {
  if (windowWidth >= 1461) return Infinity
  return windowWidth >= 1140 ? 1 : 0
}

/** Which columns the window has room for, and how wide each is. */
export function useResponsiveColumnWidths(columns: readonly ResponsiveColumn[]) {
  const windowWidth = useWindowSize().width ?? DEFAULT_WINDOW_WIDTH
  const lowestPriority = getLowestPriority(windowWidth)
  return columns.map(({ width, prioritize }) => ({
    width: typeof width === 'string' ? width : `${(windowWidth / 12) * width}px`,
    isDisplay: prioritize <= lowestPriority,
  }))
}
