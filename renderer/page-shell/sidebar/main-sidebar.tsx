import { matchPath, useLocation } from 'react-router'

import { useMember, useMenuState } from '../../foundation/state/state.ts'
import { ONBOARDING_TOUR_STEPS } from '../../foundation/tour/tour.ts'
import { useTourSpot } from '../../foundation/tour/tour-spot.ts'
import { useSelectedGame } from '../game-choice/selected-game.ts'
import { ChannelSidebar } from '../frame/places.ts'
import { useMenuEntries } from '../page-feature.tsx'
import type { MenuEntry } from '../page-feature.tsx'
import { HealthSidebar } from './health-menu.tsx'
import { ResizableSidebar } from './resizable-sidebar.tsx'
import { SidebarDivider, SidebarItem } from './sidebar-parts.tsx'
import { PlaceOfPage } from './sidebar-of-page.tsx'

/** Shows either the game's pages and channels, or its health menu. */
export function MainSidebar() {
  const { namespace } = useMember()
  const { game } = useSelectedGame()
  const { activeParentMenuKey } = useMenuState().menuState
  if (!game) return null
  return (
    <ResizableSidebar>
      <PlaceOfPage />
      {activeParentMenuKey === 'health' ? (
        <HealthSidebar gameId={game.id} />
      ) : (
        <>
          <MainMenuSidebar gameId={game.id} />
          <ChannelSidebar namespace={namespace} gameId={game.id} />
        </>
      )}
    </ResizableSidebar>
  )
}

export function MainMenuSidebar({ gameId }: { gameId: string }) {
  const spot = useTourSpot(ONBOARDING_TOUR_STEPS.MAIN_MENU)
  return (
    <nav ref={spot.ref} aria-label="Pages of the game" className={spot.className}>
      {useMenuEntries('hub').map((entry) => (
        <MenuItem key={entry.label} entry={entry} gameId={gameId} />
      ))}
      <SidebarDivider />
    </nav>
  )
}

function MenuItem({ entry, gameId }: { entry: MenuEntry; gameId: string }) {
  const { pathname } = useLocation()
  const spot = useTourSpot<HTMLAnchorElement>(entry.tourStep)
  const path = entry.path(gameId)
  return (
    <SidebarItem
      ref={spot.ref}
      isLow
      path={path}
      name={entry.label}
      icon={entry.icon}
      isSelected={matchPath(`${path}/*`, pathname) !== null}
      className={spot.className}
      clickData={entry.clickData}
    />
  )
}
