import { useEffect, useEffectEvent } from 'react'
import { generatePath, matchPath, useLocation, useNavigate } from 'react-router'

import { ONBOARDING_TOUR_STEPS } from '../../foundation/tour/tour.ts'
import { useTourSpot } from '../../foundation/tour/tour-spot.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import type { GroupContent, SidebarGroup } from './sidebar-groups.ts'

interface TouredGroups {
  gameId: string
  groups: GroupContent[]
  expanded: readonly string[]
  toggle(name: SidebarGroup): void
}

/** While the tour explains channels, opens their groups and the page of one of them. */
export function useChannelTour({ gameId, groups, expanded, toggle }: TouredGroups) {
  const spot = useTourSpot<HTMLDivElement>(ONBOARDING_TOUR_STEPS.SUBSCRIBED_CHANNELS)
  const { isHighlighted } = spot
  const { pathname } = useLocation()
  const navigate = useNavigate()

  const openClosed = useEffectEvent(() => {
    for (const name of ['distribution', 'playtest'] as const) if (!expanded.includes(name)) toggle(name)
  })
  useEffect(() => {
    if (isHighlighted) openClosed()
  }, [isHighlighted])

  const isAtChannel = matchPath(gameChannelPath.distribution, pathname) !== null
  const firstId = groups[0]?.sections[0]?.channels[0]?.id
  useEffect(() => {
    if (!isHighlighted || isAtChannel || !firstId) return
    void navigate(generatePath(gameChannelPath.distribution, { gameId, channelId: firstId }))
  }, [isHighlighted, isAtChannel, firstId, gameId, navigate])
  return spot
}
