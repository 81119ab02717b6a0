import { matchPath, useLocation } from 'react-router'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { openOutside } from '../../foundation/helpers/helpers.ts'
import { ExternalLinkIcon } from '../../icons/core/core-icons.ts'
import { useHitchReports } from '../hooks/hitch-reports.tsx'
import { DESKTOP_CONFIG } from './health-entries.tsx'
import type { HealthMenuEntry } from './health-entries.tsx'
import { SidebarItem } from './sidebar-parts.tsx'
import styles from './sidebar.module.css'

/** The menu for the health of the open game. Some of its pages are in the hub, others in the web console. */
export function HealthSidebar({ gameId }: { gameId: string }) {
  const { isEnabled: hasHitches } = useHitchReports(gameId)
  const isShown = ({ name }: HealthMenuEntry) => hasHitches || (name !== 'hitches' && name !== 'sessions')
  return (
    <nav aria-label="Pages of the game">
      {DESKTOP_CONFIG.healthMainmenuList(gameId).map(({ label, childs }) => (
        <section key={label} className={styles.menuGroup}>
          <h2 className={styles.heading}>{label}</h2>
          {childs.filter(isShown).map((entry) => (
            <HealthItem key={entry.name} entry={entry} />
          ))}
        </section>
      ))}
    </nav>
  )
}

function HealthItem({ entry: { route, label, icon, isExternal } }: { entry: HealthMenuEntry }) {
  const { pathname } = useLocation()
  const baseUrl = useAppVars().vars.NIMBREL_BASE_URL
  return (
    <SidebarItem
      isLow
      path={route}
      name={label}
      icon={icon}
      isSelected={!isExternal && matchPath(`${route}/*`, pathname) !== null}
      {...(isExternal && {
        onClick: () => openOutside(`${baseUrl}/${route}`),
        mark: <ExternalLinkIcon size={14} className={styles.mark} />,
      })}
    />
  )
}
