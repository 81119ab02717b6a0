/** The records of an upload: what the member has chosen, what is stored for a reload, and how it can end. */
import type { Platform } from '../../../shared/api/builds/records.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import {
  boolean,
  list,
  literal,
  nameOf,
  nullable,
  number,
  oneOf,
  optional,
  record,
  text,
  union,
} from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { CommonUploadBackendEnum } from '../../../shared/installers/upload-records.ts'
import type { UploadProgress } from '../../../shared/installers/upload-records.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import type { VersionCreationFailure } from '../../page-shell/data/replies/new-version.ts'

export type UploadKind = NameOf<typeof CommonUploadBackendEnum>

/** An existing build without files. */
export interface EmptyBuild {
  id: string
  game_version_id: string
  flag?: number
}

/** The track that will deliver the build. */
export type ChannelDirective =
  | { type: 'existing'; data: Pick<Track, 'id'> }
  | { type: 'new'; name: string; channelId: string }

/** What the member has chosen. */
export interface UploadInput {
  namespace: string
  gameId: string
  gameArchivePath: string
  /** The executable, relative to the folder. */
  entryPointPath: string
  platform: Pick<Platform, 'id' | 'name' | 'architecture'>
  uploadBackendType: UploadKind
  channelDirective: ChannelDirective
  /** Name of a new version. Without one it is named after the time. */
  versionString: string
  /** Name of a new build; may be blank. */
  buildNameString: string
  /** The existing version to which a new build is added. */
  versionId?: string | undefined
  /** The existing build that gets the files. Then neither a version nor a build is created. */
  existingBuild?: EmptyBuild | undefined
  /** Passed to the tool, and never stored. */
  encryptionKey?: string | undefined
}

/** In the order in which an upload goes through them. */
export const UploadStageNames = Enum(
  '_1_buildCreation',
  '_2_binaryUpload',
  '_3_channelProcessing',
  '_4_binaryUploadReadinessAwait',
  '_5_done',
)
type UploadStageName = NameOf<typeof UploadStageNames>

/** The build that gets the files, and what was created for it. */
const UploadTargetCodec = record({
  namespace: text,
  gameId: text,
  type: nameOf(CommonUploadBackendEnum),
  buildId: text,
  /** Empty until the new version is known to exist. */
  versionId: text,
  made: oneOf('version and build', 'build', 'nothing'),
})
export type UploadTarget = TypeOf<typeof UploadTargetCodec>

/**
 * An upload that has created something in the studio, or is about to: everything that is needed to continue it or to
 * take it back. `before` lists the ids of records that already had the same name, and `askedMs` is when the new one was
 * requested.
 */
export const BegunUploadCodec = record({
  /** Null until the tool has started. */
  uploadId: nullable(text),
  /** All files were sent; the studio only has to process them. */
  areSent: optional(boolean),
  target: UploadTargetCodec,
  newVersion: optional(record({ name: text, before: list(text), askedMs: optional(number) })),
  track: union(
    record({
      is: literal('wanted'),
      name: text,
      channelId: text,
      platformId: number,
      before: optional(list(text)),
      askedMs: optional(number),
    }),
    /** `isHead`: the track already delivered the build. If it no longer does, a colleague has replaced the build. */
    record({ is: literal('chosen'), trackId: text, isHead: optional(boolean) }),
    record({ is: literal('made'), trackId: text }),
    /** The build is the track's head now. */
    record({ is: literal('changed'), trackId: text, headBefore: nullable(text) }),
    /**
     * The track was not changed as far as the hub knows; the upload goes on without it. `headBefore` is set once the
     * change was requested: if only the answer got lost, the track does deliver the build.
     */
    record({
      is: literal('refused'),
      trackId: nullable(text),
      isNew: optional(boolean),
      headBefore: optional(nullable(text)),
    }),
  ),
})
export type BegunUpload = TypeOf<typeof BegunUploadCodec>

/**
 * What a failed upload leaves in the studio. "head": the track had no other build and keeps this one. "everything":
 * until the studio can be reached again.
 */
export type Remains = 'nothing' | 'head' | 'empty build' | 'everything'

export type UploadFailure =
  | (VersionCreationFailure & { remains?: Remains })
  /** A colleague has uploaded the files of the empty build, or is uploading them. */
  | { kind: 'BUILD_IS_FULL' }
  | { kind: 'BUILD_IS_COMING' }
  | { kind: 'UPLOAD_NOT_STARTED'; remains: Remains }
  /** Reported while the files are still being sent, and again when they have arrived. */
  | { kind: 'HEAD_NOT_SET'; isBuildThere: boolean }
  /** `log` is the tool's output without the lines for the hub. */
  | { kind: 'UPLOAD_ERROR'; log: string; remains: Remains }
  | { kind: 'BUILD_NOT_READY'; remains: Remains }
  | { kind: 'CANCELLED'; remains: Remains }

export interface UploadState {
  stage: UploadStageName
  /** Null until the tool reports some. */
  progress: UploadProgress | null
  /** The track whose card shows the upload. Null for a new track until the fourth stage. */
  trackId: string | null
  isRunning: boolean
  /** All files were sent; the studio does the rest by itself. */
  areSent: boolean
  isCancelled: boolean
  failure: UploadFailure | null
}

export interface UploadTools extends Caller {
  clock: Clock
  /** Aborted when the member cancels the upload. */
  signal: AbortSignal
  change(state: Partial<UploadState>): void
  /** Stores how far the upload is, for a reload. Await it before the next request to the studio. */
  keep(upload: BegunUpload): Promise<unknown>
}
