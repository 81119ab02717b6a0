/** The one owner of the signed-in session. Pages and services only ask for it. */
import { repeat } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { RefreshResult } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import type { SessionWithClientIdDestructured as Session } from '../../../shared/session/session.ts'
import type { SessionFile } from './session-file.ts'
import { renewSession, revokeTokens } from './token-work.ts'
import type { TokenWork } from './token-work.ts'

const REFRESH_BEFORE_EXPIRY_MS = 180_000
const EXPIRY_CHECK_MS = 10_000

export interface SessionManager {
  readonly events: BaseAppEvent<{ sessionChange: Session | null; forcedLogout: null }>
  /** Takes up the session of the last run, or starts signed out. */
  loadSession(): Promise<void>
  /** Resolves once the session is on disk, or could not be put there. */
  setSession(session: Session): Promise<Session>
  /** All callers share one refresh. A refusal signs the member out. */
  refreshSession(): Promise<RefreshResult>
  clearSession(): Promise<void>
  /** Waits for a refresh in flight. */
  safeGetSession(): Promise<Session | null>
  /** Ends the timers and lets the last write end; the session stays. */
  stop(): Promise<void>
}

/** One stay of a session in the store. Setting an equal session begins another one. */
interface Stay {
  session: Session
  refresh: Promise<RefreshResult> | null
  ended: AbortController
  isSignedOut: boolean
}

export function makeSessionManager(tokenWork: TokenWork, file: SessionFile): SessionManager {
  const events: SessionManager['events'] = new BaseAppEvent()
  let current: Stay | null = null

  function enter(session: Session, { isRenewed = false } = {}): Promise<void> {
    current?.ended.abort()
    const stay: Stay = { session, refresh: null, ended: new AbortController(), isSignedOut: false }
    current = stay
    const saved = file.syncUserSessionToFile(session)
    events.emit('sessionChange', session)
    watchExpiry(stay, isRenewed)
    return saved
  }

  function leave(): void {
    const stay = current
    if (stay) {
      stay.isSignedOut = true
      stay.ended.abort()
      void revokeTokens(stay.session, tokenWork)
    }
    void file.clearUserSessionFromFile()
    current = null
    events.emit('sessionChange', null)
  }

  function watchExpiry({ session, ended }: Stay, isRenewed: boolean): void {
    if (ended.signal.aborted) return
    const refreshAt = Date.parse(session.nimbrelDestructuredAccessToken.expiredAt) - REFRESH_BEFORE_EXPIRY_MS
    const check = () => {
      if (tokenWork.clock.now() > refreshAt) void refreshSession()
    }
    const stop = repeat(tokenWork.clock, EXPIRY_CHECK_MS, check)
    ended.signal.addEventListener('abort', stop)
    // On a machine whose clock is ahead even a new token looks expired: asking again at once would never end.
    if (!isRenewed) check()
  }

  async function refreshSession(): Promise<RefreshResult> {
    if (!current) return left(null)
    return (current.refresh ??= renew(current))
  }

  async function renew(stay: Stay): Promise<RefreshResult> {
    const outcome = await renewSession(stay.session, tokenWork, stay.ended.signal)
    if (!outcome || stay !== current) {
      if (stay.isSignedOut && outcome && !isLeft(outcome)) void revokeTokens(outcome.right, tokenWork)
      return current ? right(current.session) : left(null)
    }
    if (isLeft(outcome)) {
      leave()
      events.emit('forcedLogout', null)
    } else {
      void enter(outcome.right, { isRenewed: true })
    }
    return outcome
  }

  return {
    events,
    async loadSession() {
      const stored = await file.loadUserSessionFromFile()
      const session = stored && SessionHelper.intoDestructured(stored)
      if (session) void enter(session)
      else leave()
    },
    async setSession(session) {
      await enter(session)
      return session
    },
    refreshSession,
    clearSession: async () => leave(),
    async safeGetSession() {
      await current?.refresh
      return current?.session ?? null
    },
    stop() {
      current?.ended.abort()
      return file.settled()
    },
  }
}
