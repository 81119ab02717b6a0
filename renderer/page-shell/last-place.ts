import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'

import { useAppStateContainer, useMember } from '../foundation/state/state.ts'
import type { AppStateContainer } from '../foundation/state/state.ts'

interface Place {
  userId: string
  namespace: string
  address: string
}

/** Of each page. It outlives the member's own memory, which goes with their session. */
const lastPlaces = new WeakMap<AppStateContainer, Place>()

/** Whoever had to sign in again goes on where they were. Anybody else starts over. */
export function useLastPlace(): void {
  const container = useAppStateContainer()
  const { user, namespace } = useMember()
  const { pathname, search, key } = useLocation()
  const navigate = useNavigate()
  const hasArrived = useRef(false)
  const arrive = useEffectEvent(() => {
    if (hasArrived.current) return
    hasArrived.current = true
    // The set-up of a game takes the place of these screens, too, and leads on to the new game.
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
