/** What the download manager knows of one control at one moment. The action rules read nothing else. */
import { boolean, list, nullable, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { ControlCodec } from './control.ts'
import { ProgressSummaryCodec } from './progress-summary.ts'

export const DownloadStateCodec = record(
  {
    controlId: text,
    control: nullable(ControlCodec),
    /** Null without a control and for one whose progress file cannot be read. */
    progressShortSummary: nullable(ProgressSummaryCodec),
    /** Data is being applied. */
    installing: boolean,
    /** An install is being prepared. */
    preparing: boolean,
    uninstalling: boolean,
    verifying: boolean,
    /** The first game session runs. */
    isRunning: boolean,
    /** Any game session runs. */
    isRunningMultiInstance: boolean,
  },
  'DownloadState',
)
export type DownloadState = TypeOf<typeof DownloadStateCodec>

export const DownloadStateTreeCodec = record(
  {
    own: DownloadStateCodec,
    parent: nullable(DownloadStateCodec),
    /** The DLC installed on top of this build. */
    children: list(DownloadStateCodec),
  },
  'DownloadStateTree',
)
export type DownloadStateTree = TypeOf<typeof DownloadStateTreeCodec>
