/** Owns the signed-in session. Pages and services can only ask for it. */
import { repeat, waitAtMost } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { RefreshResult } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import type {
  SessionPlace,
  SessionWithClientIdDestructured as Session,
} from '../../../shared/session/session.ts'
import type { SessionFile } from './session-file.ts'
import { logUnreadableToken, renewSession, revokeTokens } from './token-work.ts'
import type { TokenWork } from './token-work.ts'

const REFRESH_BEFORE_EXPIRY_MS = 180_000
const EXPIRY_CHECK_MS = 10_000
const FAILURES_OF_LONG_OUTAGE = 3

/** How long a quitting hub waits for a refresh. Without its answer the member would be signed out. */
export const REFRESH_PATIENCE_MS = 8000

export interface SessionManager {
  readonly events: BaseAppEvent<{ sessionChange: Session | null; forcedLogout: null }>
  /** Restores the session of the last run, or starts signed out. */
  loadSession(): Promise<void>
  /** Resolves once the session is stored or could not be stored. Rejects when its token cannot be read. */
  setSession(session: Session): Promise<Session>
  /** Moves the member to another studio with the same tokens. Does nothing when nobody is signed in. */
  moveSession(place: SessionPlace): Promise<void>
  /**
   * All callers share one refresh. If the sign-in service refuses it, the member is signed out. During an outage of
   * the service, resolves with the current session while its token is valid.
   */
  refreshSession(): Promise<RefreshResult>
  /**
   * For a hub that is about to be replaced. Waits for a running refresh, and starts no other until the returned
   * function is called.
   */
  holdRefresh(): Promise<() => void>
  clearSession(): Promise<void>
  /** Waits for a running refresh. During an outage of the sign-in service, waits only if the token has expired. */
  safeGetSession(): Promise<Session | null>
  /**
   * Like `safeGetSession`, but does not wait during a long outage: the page has to explain the outage, and let the
   * member sign out.
   */
  getSessionForPage(): Promise<Session | null>
  /**
   * Stops the timers and keeps the session. Waits for revocations, for the last write, and for a running refresh,
   * whose answer may hold the only valid tokens.
   */
  stop(): Promise<void>
}

/** The time during which a member has the same tokens. Setting an equal session starts a new stay. */
interface Stay {
  /** Changes when the member moves to another studio. */
  session: Session
  refreshAt: number
  refresh: Promise<RefreshResult> | null
  /** Resolves when the sign-in service first answers that it cannot refresh the tokens now. */
  outage: PromiseWithResolvers<void>
  /** Resolves after several such answers, about ten seconds later. */
  longOutage: PromiseWithResolvers<void>
  /** Resolves when the member signs out or somebody signs in, so that nobody waits for a refresh that hangs. */
  replaced: PromiseWithResolvers<void>
  ended: AbortController
  isSignedOut: boolean
}

interface Arrival {
  at: number
  /** True when the backend has just issued the token. */
  isNew: boolean
}

/** The machine's clock may be wrong by hours, so the lifetime of a new token counts from its arrival. */
function chooseRefreshTime(
  { nimbrelDestructuredAccessToken: times }: Session,
  { at, isNew }: Arrival,
): number {
  const expiry = Date.parse(times.expiredAt)
  const latest = at + expiry - Date.parse(times.issuedAt)
  return (isNew ? latest : Math.min(expiry, latest)) - REFRESH_BEFORE_EXPIRY_MS
}

/** The backend always answers with the member's own studio. This keeps a member in the studio where they work. */
const keepPlace = (renewed: Session, { namespace, roles }: SessionPlace): Session =>
  namespace === renewed.namespace ? renewed : { ...renewed, namespace, roles }

export function makeSessionManager(tokenWork: TokenWork, file: SessionFile): SessionManager {
  const { clock } = tokenWork
  const events: SessionManager['events'] = new BaseAppEvent()
  const stopping = new AbortController()
  let hold = new AbortController()
  const unfinished = new Set<Promise<unknown>>()
  let current: Stay | null = null

  /** Makes `stop` wait for this work. */
  function track<T>(work: Promise<T>): Promise<T> {
    unfinished.add(work)
    return work.finally(() => unfinished.delete(work))
  }

  const revoke = (session: Session) => void track(revokeTokens(session, tokenWork, stopping.signal))

  function enter(session: Session, { isNew } = { isNew: false }): Promise<void> {
    const refreshAt = chooseRefreshTime(session, { at: clock.now(), isNew })
    current?.ended.abort()
    const stay: Stay = {
      session,
      refreshAt,
      refresh: null,
      outage: Promise.withResolvers(),
      longOutage: Promise.withResolvers(),
      replaced: Promise.withResolvers(),
      ended: new AbortController(),
      isSignedOut: false,
    }
    if (stopping.signal.aborted) stay.ended.abort()
    current = stay
    const saved = keep(session)
    watchExpiry(stay, isNew)
    return saved
  }

  function keep(session: Session): Promise<void> {
    const saved = file.syncUserSessionToFile(session)
    events.emit('sessionChange', session)
    return saved
  }

  function leave(): void {
    const stay = current
    if (stay) {
      stay.isSignedOut = true
      stay.ended.abort()
      revoke(stay.session)
    }
    void file.clearUserSessionFromFile()
    current = null
    events.emit('sessionChange', null)
  }

  function watchExpiry({ refreshAt, ended }: Stay, isNew: boolean): void {
    if (ended.signal.aborted) return
    const check = () => {
      if (clock.now() > refreshAt) void refreshSession()
    }
    const stop = repeat(clock, EXPIRY_CHECK_MS, check)
    ended.signal.addEventListener('abort', stop)
    // A new token may already be due for a refresh. Checking at once would then never end.
    if (!isNew) check()
  }

  const tellSession = (): RefreshResult => (current ? right(current.session) : left(null))

  async function refreshSession(): Promise<RefreshResult> {
    if (!current || (hold.signal.aborted && !current.refresh)) return tellSession()
    current.refresh ??= track(renew(current))
    return waitForRefresh(current)
  }

  async function renew(stay: Stay): Promise<RefreshResult> {
    const calledOff = AbortSignal.any([stay.ended.signal, hold.signal])
    let failures = 0
    const outcome = await renewSession(stay.session, tokenWork, calledOff, () => {
      failures += 1
      stay.outage.resolve()
      if (failures === FAILURES_OF_LONG_OUTAGE) stay.longOutage.resolve()
    })
    if (!outcome) stay.refresh = null
    if (!outcome || stay !== current) {
      if (stay.isSignedOut && outcome && !isLeft(outcome)) revoke(outcome.right)
      return tellSession()
    }
    if (isLeft(outcome)) {
      leave()
      events.emit('forcedLogout', null)
      return outcome
    }
    const session = keepPlace(outcome.right, stay.session)
    void enter(session, { isNew: true })
    return right(session)
  }

  async function waitForRefresh(
    { refresh, refreshAt, outage, longOutage, replaced }: Stay,
    { isPage = false } = {},
  ): Promise<RefreshResult> {
    // Each `Promise.race` adds handlers to the promises that lose. These live as long as the tokens, so their handlers
    // would pile up.
    if (!refresh) return tellSession()
    const isStillValid = clock.now() < refreshAt + REFRESH_BEFORE_EXPIRY_MS
    const reasonsToGoOn = [...(isStillValid ? [outage.promise] : []), ...(isPage ? [longOutage.promise] : [])]
    return (await Promise.race([refresh, replaced.promise, ...reasonsToGoOn])) ?? tellSession()
  }

  return {
    events,
    async loadSession() {
      const session = await file.loadUserSessionFromFile()
      if (session) void enter(session)
      else events.emit('sessionChange', null)
    },
    async setSession(given) {
      const session = SessionHelper.intoDestructured(given, logUnreadableToken)
      if (!session) throw new Error('The access token of the new session cannot be read')
      current?.replaced.resolve()
      await enter(session)
      return session
    },
    async moveSession({ namespace, roles }) {
      if (current) await keep((current.session = { ...current.session, namespace, roles }))
    },
    refreshSession,
    async holdRefresh() {
      hold.abort()
      if (current?.refresh) await waitAtMost(REFRESH_PATIENCE_MS, current.refresh, clock)
      return () => void (hold = new AbortController())
    },
    async clearSession() {
      current?.replaced.resolve()
      leave()
    },
    async safeGetSession() {
      if (current) await waitForRefresh(current)
      return current?.session ?? null
    },
    async getSessionForPage() {
      if (current) await waitForRefresh(current, { isPage: true })
      return current?.session ?? null
    },
    async stop() {
      stopping.abort()
      current?.ended.abort()
      while (unfinished.size > 0) await Promise.allSettled(unfinished)
      await file.close()
    },
  }
}
