/** The log of a diagnostic session. The support team reads it together with the session's record in the backend. */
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
  /** Starts the log of the session with this id. Returns false if the file can't be opened. */
  initiateLog: endpoint(text, boolean),
  getCurrentDSID: endpoint(nothing, nullable(text)),
  writeLog: endpoint(text),
  getPassiveDiagnostic: endpoint(nothing, PassiveDiagnosticCodec),
})
