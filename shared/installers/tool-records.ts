/** The output of the smart-build tool: one JSON object per line. */
import { number, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** The progress of a download, a staging, an uninstall or an upload. `current` and `total` count files. */
export const DownloadOutCombineCodec = record(
  {
    current: number,
    total: number,
    time_remaining: optional(number),
    rate: optional(number),
    current_byte: optional(number),
    total_byte: optional(number),
    /** The current phase of the tool. */
    status: optional(text),
    remaining_db_job: optional(number),
    remaining_db_job_initial: optional(number),
  },
  'DownloadOutCombine',
)
export type DownloadOutCombine = TypeOf<typeof DownloadOutCombineCodec>

/** The status of messages that only count the tool's database jobs. */
export const StagingRemainingDBJobStatus = 'remaining-db-job'

export const VerifyRepairOutCombineCodec = record(
  { current: number, total: number, status: text },
  'VerifyRepairOutCombine',
)
export type VerifyRepairOutCombine = TypeOf<typeof VerifyRepairOutCombineCodec>

/** In bytes. */
export const PreDownloadInfoOutCombineCodec = record(
  { download_size: number, build_size: number, free_space: number },
  'PreDownloadInfoOutCombine',
)
export type PreDownloadInfoOutCombine = TypeOf<typeof PreDownloadInfoOutCombineCodec>

export const ActiveDiagnosticOperationIdOutCodec = record(
  { operation_id: text },
  'ActiveDiagnosticOperationIdOut',
)
export const ActiveDiagnosticOutCodec = record({ compressed_diagnostic_path: text }, 'ActiveDiagnosticOut')
