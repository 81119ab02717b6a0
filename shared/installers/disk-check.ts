import { boolean, number, oneOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** Codes of smart-build work by name, and their names by code. */
export const SMARTBUILD_ERROR_CODE = {
  /** The maker's tool exits with it when its session was not accepted. */
  CLI_UNAUTHORIZATION_SESSION: 3,
  HUB_INSUFFICIENT_DISK: 101,
  3: 'CLI_UNAUTHORIZATION_SESSION',
  101: 'HUB_INSUFFICIENT_DISK',
} as const

/** One use of a disk before a smart-build download, in bytes. */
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
