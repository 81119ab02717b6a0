/** Small pieces that many screens share. */
import type { ReactNode } from 'react'

import { Enum } from '../../../shared/core/enum.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import styles from './middle-panel-shell.module.css'

export { rightOrNull as rightOfOrNull } from '../../../shared/core/result.ts'
export { useResponsiveColumnWidths } from './columns/responsive-widths.ts'
export { addEmptyTd, DATA_ORIGIN_WIDTH_ATTR } from './columns/table-layout.ts'
export { useTableResizableColumn } from './columns/use-table-resizable-column.ts'
export { LAST_ACTIVE_TIME_KEY, useLastActiveTimeReport } from './last-active-time.ts'
export { countOffset, isLoadingItemInView } from './lists.ts'
export { PersistentStateManager } from './persistent-state.ts'
export { CURRENT_REDIRECT_USER_QUERY, useCheckCurrentRedirectUser } from './redirect-user.ts'

/** How far a screen's data has come. */
export const DataStateEnum = Enum('LOADING', 'LOADED', 'ERROR')

export const leftOfOrNull = <E,>(result: Result<E, unknown>): E | null =>
  isLeft(result) ? result.left : null

/** Of the first two words. */
export const getDisplayNameInitial = (displayName: string): string =>
  displayName
    .split(' ')
    .slice(0, 2)
    .map(([initial]) => initial ?? '')
    .join('')

/** The path of an imported image, whichever form the import has. */
export const getImagePath = (image: string | { default: string }): string =>
  typeof image === 'string' ? image : image.default

export const MiddlePanelShell = ({ children }: { children?: ReactNode }) => (
  <div className={styles.middlePanelShell}>{children}</div>
)
