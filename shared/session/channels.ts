import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { nothing, nullable, trusted } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import type { FetchErrors } from '../request/failures.ts'
import { SessionPlaceCodec, SessionWithClientIdDestructuredCodec } from './session.ts'
import type { SessionWithClientIdDestructured } from './session.ts'

/** `Left(null)` means that there is no session, or that the new one could not be read. */
export type RefreshResult = Result<FetchErrors | null, SessionWithClientIdDestructured>

export const SessionManagerChannels = channelTable(
  { root: '/module/SessionManager', messages: 'bridge' },
  {
    setSession: endpoint(SessionWithClientIdDestructuredCodec, SessionWithClientIdDestructuredCodec),
    moveSession: endpoint(SessionPlaceCodec),
    refreshSession: endpoint(nothing, trusted<RefreshResult>('RefreshResult')),
    clearSession: endpoint(),
    safeGetSession: endpoint(nothing, nullable(SessionWithClientIdDestructuredCodec)),
    onSessionChange: publication(nullable(SessionWithClientIdDestructuredCodec)),
    onForcedLogout: publication(nothing),
  },
)
