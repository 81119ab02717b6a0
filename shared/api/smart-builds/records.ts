/** Smart builds, which the smart-build tool uploads and installs: their manifests and upload states. */
import { list, nameOf, number, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'

export const SmartBuildManifestStatus = { NotReady: 0, Ready: 1 } as const

export const SmartBuildInfoStatusEnum = Enum(
  'BUILD_NOT_READY',
  'BUILD_READY',
  'BUILD_UPLOAD_FAILED',
  'BUILD_UPLOADING',
)

export const FileSmartBuildManifestCodec = record(
  { filesize: number, id: text, path: text, status: number, updated_at: text, created_at: text },
  'FileSmartBuildManifest',
)

export const BuildManifestDefaultLaunchProcessCodec = record(
  {
    /** The path of the program that Play starts, relative to the installation folder. */
    entry_point: text,
    /** All launch arguments in one string. */
    launch_argument: text,
  },
  'BuildManifestDefaultLaunchProcess',
)

export const SmartBuildManifestCodec = record(
  {
    game_id: text,
    game_version_id: text,
    hash: text,
    id: text,
    namespace: text,
    /** Usually a `SmartBuildManifestStatus`. Any other number counts as neither ready nor not ready. */
    status: number,
    updated_at: text,
    created_at: text,
    files: optional(list(FileSmartBuildManifestCodec)),
    default_launch_process: BuildManifestDefaultLaunchProcessCodec,
    /** In bytes. */
    size: number,
  },
  'SmartBuildManifest',
)
export type SmartBuildManifest = TypeOf<typeof SmartBuildManifestCodec>

export const SmartBuildManifestStatusCodec = record(
  { status: number, launch_argument: text, status_string: nameOf(SmartBuildInfoStatusEnum) },
  'SmartBuildManifestStatus',
)
export type SmartBuildManifestStatusRecord = TypeOf<typeof SmartBuildManifestStatusCodec>
