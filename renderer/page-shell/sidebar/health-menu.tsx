import { matchPath, useLocation } from 'react-router'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useMember } from '../../foundation/state/state.ts'
import { DESKTOP_CONFIG } from '../../foundation/vocabulary/menu-config.tsx'
import type { HealthMenuEntry } from '../../foundation/vocabulary/menu-config.tsx'
import { ExternalLinkIcon } from '../../icons/core/core-icons.ts'
import { useGameConfig } from '../data/games.ts'
import { useHomeFeatureFlags } from '../data/tenant.ts'
import { SidebarItem } from './sidebar-parts.tsx'
import styles from './sidebar.module.css'

/** Both the member and the game have to take part in the reports of hitches. */
function useHitchReports(gameId: string): boolean {
  const { namespace } = useMember()
  const { own } = useHomeFeatureFlags()
  const hasFlag = own.kelvo_hitch_reporter === true
  const { data } = useGameConfig({ namespace, gameId, enabled: hasFlag })
  return hasFlag && data?.enable_hitch_reporter === true
}

/** How the open game fares: what the hub shows of it, and what the web console does. */
export function HealthMenuSidebar({ gameId }: { gameId: string }) {
  const hasHitches = useHitchReports(gameId)
  const isShown = ({ name }: HealthMenuEntry) => hasHitches || (name !== 'hitches' && name !== 'sessions')
  return (
    <nav>
      {DESKTOP_CONFIG.healthMainmenuList(gameId).map(({ label, childs }) => (
        <section key={label} className={styles.menuGroup}>
          <h3 className={styles.heading}>{label}</h3>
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
  const openOutside = () => void window.open(`${baseUrl}/${route}`, '_blank', 'noreferrer')
  return (
    <SidebarItem
      isLow
      path={route}
      name={label}
      icon={icon}
      isSelected={!isExternal && matchPath(`${route}/*`, pathname) !== null}
      {...(isExternal && {
        onClick: openOutside,
        mark: <ExternalLinkIcon size={14} className={styles.mark} />,
      })}
    />
  )
}
