import { endpoint, publication } from '../bridge/channels.ts'
import { nothing, nullable, trusted } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import type { FetchErrors } from '../request/failures.ts'
import { SessionWithClientIdDestructuredCodec } from './session.ts'
import type { SessionWithClientIdDestructured } from './session.ts'

/** A failure is null when there is no session, or no readable one came back. */
export type RefreshResult = Result<FetchErrors | null, SessionWithClientIdDestructured>

const name = (operation: string) => `/module/SessionManager/bridge/${operation}`

export const SessionManagerChannels = {
  setSession: endpoint(
    name('setSession'),
    SessionWithClientIdDestructuredCodec,
    SessionWithClientIdDestructuredCodec,
  ),
  refreshSession: endpoint(name('refreshSession'), nothing, trusted<RefreshResult>('RefreshResult')),
  clearSession: endpoint(name('clearSession'), nothing, nothing),
  safeGetSession: endpoint(name('safeGetSession'), nothing, nullable(SessionWithClientIdDestructuredCodec)),
  onSessionChange: publication(name('onSessionChange'), nullable(SessionWithClientIdDestructuredCodec)),
  onForcedLogout: publication(name('onForcedLogout'), nothing),
}
