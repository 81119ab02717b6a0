/** Small hooks and functions that many screens share. */
export { useResponsiveColumnWidths } from './columns/responsive-widths.ts'
export { addEmptyTd, DATA_ORIGIN_WIDTH_ATTR } from './columns/table-layout.ts'
export { useTableResizableColumn } from './columns/use-table-resizable-column.ts'
export { LAST_ACTIVE_TIME_KEY, useLastActiveTimeReport } from './last-active-time.ts'
export { countOffset, isLoadingItemInView } from './lists.ts'
export { PersistentStateManager } from './persistent-state.ts'
export { CURRENT_REDIRECT_USER_QUERY } from './redirect-user.ts'

/** The initials of the first two words. */
export const getDisplayNameInitial = (displayName: string): string =>
  displayName
    .split(' ')
    .slice(0, 2)
    .map(([initial]) => initial ?? '')
    .join('')
