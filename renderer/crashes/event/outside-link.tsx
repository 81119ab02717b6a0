import type { ReactNode } from 'react'

import { DesktopChecker } from '../../foundation/platforms/platforms.ts'
import { ExternalLinkIcon } from '../../icons/core/core-icons.ts'
import { ExternalLink } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'

/** A link that opens in the system's browser. */
export function OutsideLink({ to, children }: { to: string; children: ReactNode }) {
  const isExternal = DesktopChecker.isDesktopApp()
  return (
    <ExternalLink isExternal={isExternal} to={to} className={styles.outsideLink}>
      {children} {isExternal && <ExternalLinkIcon size={14} />}
    </ExternalLink>
  )
}
