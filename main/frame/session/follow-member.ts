import type { SessionManager } from './session-manager.ts'

/**
 * Calls `onChange` with the id of the signed-in member at the start, and whenever another member signs in or nobody is
 * signed in any more. A new token of the same member is no change.
 */
export function followMember(
  { events, safeGetSession }: Pick<SessionManager, 'events' | 'safeGetSession'>,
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
export function whenSomebodyElseComes(
  session: Pick<SessionManager, 'events' | 'safeGetSession'>,
  forget: () => void,
): void {
  let last: string | null = null
  followMember(session, (userId) => {
    if (userId && last && userId !== last) forget()
    last = userId ?? last
  })
}
