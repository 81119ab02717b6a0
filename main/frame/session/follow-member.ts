import type { SessionManager } from './session-manager.ts'

type FollowedSession = Pick<SessionManager, 'events' | 'safeGetSession'>

/**
 * Calls `onChange` with the id of the signed-in member at the start, and whenever another member signs in or nobody is
 * signed in any more. A new token of the same member is no change.
 */
export function followMember(
  { events, safeGetSession }: FollowedSession,
  onChange: (userId: string | null) => void,
): void {
  let current: string | null | undefined
  const take = (session: { user_id: string } | null) => {
    const userId = session?.user_id ?? null
    if (userId === current) return
    current = userId
    onChange(userId)
  }
  events.subscribe('sessionChange', take)
  void safeGetSession().then(take)
}

/**
 * Calls `forget` when another member signs in, for data that they must not find. After a forced sign-out, the same
 * member gets their data back.
 */
export function whenSomebodyElseComes(session: FollowedSession, forget: () => void): void {
  let last: string | null = null
  followMember(session, (userId) => {
    if (userId && last && userId !== last) forget()
    last = userId ?? last
  })
}

/** Members may work in several studios, and switch between them without signing out. */
export function whenStudioChanges({ events, safeGetSession }: FollowedSession, onChange: () => void): void {
  let current: string | undefined
  const take = (session: { namespace: string } | null) => {
    if (!session) return
    if (current !== undefined && session.namespace !== current) onChange()
    current = session.namespace
  }
  events.subscribe('sessionChange', take)
  void safeGetSession().then(take)
}
