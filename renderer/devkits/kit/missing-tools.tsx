import type { ReactNode } from 'react'

import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { EmptyState } from '../../widgets/screen/screen.ts'
import styles from './missing-tools.module.css'

interface MissingToolsProps {
  /** What is not on this computer. */
  title: ReactNode
  /** What the member can do about it. */
  message: ReactNode
  /** Only where the hub can help. */
  action?: ReactNode
}

/** In place of a platform's devkits. */
export const MissingTools = (props: MissingToolsProps) => (
  <EmptyState
    {...props}
    picture={
      <span className={styles.picture}>
        <WarningOutlineIcon size={24} />
      </span>
    }
  />
)
