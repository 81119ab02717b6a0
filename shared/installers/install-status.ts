/** The progress messages of a running install. */
import { nameOf, number, optional, record } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'
import { ProgressSummaryCodec } from './progress-summary.ts'

export const InstallationProgressStatus = Enum('downloading', 'reconstructing', 'committing')
export type InstallationProgressStatus = NameOf<typeof InstallationProgressStatus>

export const InstallationStatusCodec = record(
  {
    /** In bytes per second. `speed` and `status` are missing while nothing is running. */
    speed: optional(number),
    summary: optional(ProgressSummaryCodec),
    status: optional(nameOf(InstallationProgressStatus)),
  },
  'InstallationStatus',
)
export type InstallationStatus = TypeOf<typeof InstallationStatusCodec>

/** The number of prepared files and of all files in the manifest. */
export const InstallationPreparationCodec = record({ done: number, all: number }, 'InstallationPreparation')
export type InstallationPreparation = TypeOf<typeof InstallationPreparationCodec>
