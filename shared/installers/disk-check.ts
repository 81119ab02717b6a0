import { boolean, number, oneOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** Error codes of smart builds. Maps names to codes and codes to names. */
export const SMARTBUILD_ERROR_CODE = {
  /** The smart-build tool's exit code for an invalid session. */
  CLI_UNAUTHORIZATION_SESSION: 3,
  HUB_INSUFFICIENT_DISK: 101,
  3: 'CLI_UNAUTHORIZATION_SESSION',
  101: 'HUB_INSUFFICIENT_DISK',
} as const

/** The space that a smart-build download needs on one disk, in bytes. */
export const CheckAvailableDiskSpaceCodec = record(
  {
    driveLetter: text,
    isInsufficient: boolean,
    usage: oneOf('stage', 'cache'),
    requiredSpace: number,
    availableSpace: number,
    isGetDownloadInfoError: optional(boolean),
    isGetAvailableDiskError: optional(boolean),
  },
  'CheckAvailableDiskSpace',
)
export type CheckAvailableDiskSpace = TypeOf<typeof CheckAvailableDiskSpaceCodec>
