/** What the maker's tool tells while it works: one JSON object a line. */
import { number, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** How far a download, a staging, an uninstall or an upload is. Without a unit in its name, a count is of files. */
export const DownloadOutCombineCodec = record(
  {
    current: number,
    total: number,
    time_remaining: optional(number),
    rate: optional(number),
    current_byte: optional(number),
    total_byte: optional(number),
    /** Names the tool's phase. */
    status: optional(text),
    remaining_db_job: optional(number),
    remaining_db_job_initial: optional(number),
  },
  'DownloadOutCombine',
)
export type DownloadOutCombine = TypeOf<typeof DownloadOutCombineCodec>

/** The status of progress that only counts the tool's database jobs. */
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
