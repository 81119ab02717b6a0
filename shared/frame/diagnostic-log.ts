/** Notes about one diagnostic session, which the maker's support reads beside the backend's record of it. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { anyRecord, boolean, nothing, nullable, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const PassiveDiagnosticCodec = record(
  {
    hardware_data: record({ systeminfo: text }),
    operating_system_data: anyRecord,
    browser_data: anyRecord,
  },
  'PassiveDiagnostic',
)
export type PassiveDiagnostic = TypeOf<typeof PassiveDiagnosticCodec>

export const DiagnosticLogChannels = channelTable('/module/diagnosticlog', {
  /** Begins the log of the session with this id. Replies false when its file cannot be opened. */
  initiateLog: endpoint(text, boolean),
  getCurrentDSID: endpoint(nothing, nullable(text)),
  writeLog: endpoint(text),
  getPassiveDiagnostic: endpoint(nothing, PassiveDiagnosticCodec),
})
