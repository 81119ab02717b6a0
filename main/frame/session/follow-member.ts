import type { SessionManager } from './session-manager.ts'

/**
 * For what belongs to one member: tells who is there at the start, and whenever somebody else is, or nobody. A new
 * token of the same member is no change.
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

/** For what the next member must not find. After a forced sign-out the same one goes on with it. */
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
