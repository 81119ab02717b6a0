/** What an upload is made of, what is kept of it over a reload of the page, and how it can end. */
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

/** A build that is there already, without files. */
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
  /** Of a new version. A blank one gets the time as its name. */
  versionString: string
  /** Of a new build; may be blank. */
  buildNameString: string
  /** The version that gets a new build. */
  versionId?: string | undefined
  /** The build that gets the files, so that neither a version nor a build is made. */
  existingBuild?: EmptyBuild | undefined
  /** Handed to the tool, and never kept. */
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

/** The build that gets the files, and what was made for it. */
const UploadTargetCodec = record({
  namespace: text,
  gameId: text,
  type: nameOf(CommonUploadBackendEnum),
  buildId: text,
  /** Empty until the new version is known to be there. */
  versionId: text,
  made: oneOf('version and build', 'build', 'nothing'),
})
export type UploadTarget = TypeOf<typeof UploadTargetCodec>

/**
 * An upload that has made something in the studio, or is about to: all that it takes to go on with it, or to take it
 * back. `before` lists the records that had the same name already.
 */
export const BegunUploadCodec = record({
  /** Null until the tool has begun. */
  uploadId: nullable(text),
  /** All files, so the studio has only to take them in. */
  areSent: optional(boolean),
  target: UploadTargetCodec,
  newVersion: optional(record({ name: text, before: list(text) })),
  track: union(
    record({
      is: literal('wanted'),
      name: text,
      channelId: text,
      platformId: number,
      before: optional(list(text)),
    }),
    /** `isHead`: it was found to deliver the build already. When it does so no more, somebody has replaced that. */
    record({ is: literal('chosen'), trackId: text, isHead: optional(boolean) }),
    record({ is: literal('made'), trackId: text }),
    /** The build is its head now. */
    record({ is: literal('changed'), trackId: text, headBefore: nullable(text) }),
    /**
     * The build gets its files all the same, but the track was not changed as far as the hub knows. `headBefore` is set
     * once the change was asked for: if only the answer got lost, the track does deliver the build.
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
 * What an upload that has failed leaves in the studio: the build as head of a track that had no other, a build without
 * files, or everything until the studio can be reached again.
 */
export type Remains = 'nothing' | 'head' | 'empty build' | 'everything'

export type UploadFailure =
  | (VersionCreationFailure & { remains?: Remains })
  /** Somebody else has brought the files of the empty build meanwhile, or is bringing them. */
  | { kind: 'BUILD_IS_FULL' }
  | { kind: 'BUILD_IS_COMING' }
  | { kind: 'UPLOAD_NOT_STARTED'; remains: Remains }
  /** Told while the files are still on their way, and again when they are there. */
  | { kind: 'HEAD_NOT_SET'; isBuildThere: boolean }
  /** The log is what the tool has said, as far as it was meant for people. */
  | { kind: 'UPLOAD_ERROR'; log: string; remains: Remains }
  | { kind: 'BUILD_NOT_READY'; remains: Remains }
  | { kind: 'CANCELLED'; remains: Remains }

export interface UploadState {
  stage: UploadStageName
  /** Null until the tool has told of some. */
  progress: UploadProgress | null
  /** The track whose card shows the upload. A new one is not known before the fourth stage. */
  trackId: string | null
  isRunning: boolean
  /** All files. What is left to do, the studio does by itself. */
  areSent: boolean
  isCancelled: boolean
  failure: UploadFailure | null
}

export interface UploadTools extends Caller {
  clock: Clock
  /** Cancels the upload. */
  signal: AbortSignal
  change(state: Partial<UploadState>): void
  /** Notes how far the upload is, for a page that reloads. Each step in the studio waits for its note. */
  keep(upload: BegunUpload): Promise<unknown>
}
