import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'

import { useAppStateContainer, useMember } from '../foundation/state/state.ts'
import type { AppStateContainer } from '../foundation/state/state.ts'

interface Place {
  userId: string
  namespace: string
  address: string
}

/**
 * The last address of each page container. It can't be kept in the member's own state, which is cleared with their
 * session.
 */
const lastPlaces = new WeakMap<AppStateContainer, Place>()

/** Returns members who had to sign in again to the page where they were. Everybody else starts at the beginning. */
export function useLastPlace(): void {
  const container = useAppStateContainer()
  const { user, namespace } = useMember()
  const { pathname, search, key } = useLocation()
  const navigate = useNavigate()
  const hasArrived = useRef(false)
  const arrive = useEffectEvent(() => {
    if (hasArrived.current) return
    hasArrived.current = true
    // Only the router's first address has this key. Other keys mean that these screens were just replaced for a while,
    // as by the set-up of a game, which then opens the new game.
    if (key !== 'default') return
    const last = lastPlaces.get(container)
    if (last?.userId === user.userId && last.namespace === namespace)
      void navigate(last.address, { replace: true })
  })
  useEffect(() => arrive(), [])
  useEffect(() => {
    lastPlaces.set(container, { userId: user.userId, namespace, address: pathname + search })
  }, [container, user.userId, namespace, pathname, search])
}
