/** The current state of a control. It is all that the rules in `download-rules.ts` need. */
import { boolean, list, nullable, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { ControlCodec } from './control.ts'
import { ProgressSummaryCodec } from './progress-summary.ts'

export const DownloadStateCodec = record(
  {
    controlId: text,
    control: nullable(ControlCodec),
    /** Null if there is no control or its progress file can't be read. */
    progressShortSummary: nullable(ProgressSummaryCodec),
    /** Files are being downloaded and written. */
    installing: boolean,
    /** The install is being prepared and has not changed any files yet. */
    preparing: boolean,
    uninstalling: boolean,
    verifying: boolean,
    /** The game's first session is running. */
    isRunning: boolean,
    /** At least one session of the game is running. */
    isRunningMultiInstance: boolean,
  },
  'DownloadState',
)
export type DownloadState = TypeOf<typeof DownloadStateCodec>

export const DownloadStateTreeCodec = record(
  {
    own: DownloadStateCodec,
    parent: nullable(DownloadStateCodec),
    /** The DLC of this build. */
    children: list(DownloadStateCodec),
  },
  'DownloadStateTree',
)
export type DownloadStateTree = TypeOf<typeof DownloadStateTreeCodec>
