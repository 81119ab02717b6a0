/** How far one install of one build has come: the ".progress" file beside the build. */
import {
  boolean,
  both,
  dictionary,
  literal,
  nameOf,
  number,
  optional,
  optionalOrNull,
  record,
  refine,
  text,
  union,
} from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

export const ProgressStatus = Enum('installed', 'installing', 'repairing', 'broken', 'removing')
export type ProgressStatus = NameOf<typeof ProgressStatus>

export const ProgressObsoleteFileCodec = record({ removed: boolean }, 'ProgressObsoleteFile')
export type ProgressObsoleteFile = TypeOf<typeof ProgressObsoleteFileCodec>

export const ProgressV1BaseCodec = record(
  {
    status: nameOf(ProgressStatus),
    buildId: text,
    appVersion: text,
    /** By path relative to the app folder. */
    obsoleteFiles: dictionary(ProgressObsoleteFileCodec),
    /** Whatever the requester attached to the install; kept as it is. */
    additionalExternalData: optional(dictionary(text)),
    /** When a verification has found the build so. */
    verifiedMs: optional(number),
  },
  'ProgressV1Base',
)

const blockFields = {
  /** All bytes of the block are stored. */
  written: boolean,
  writtenBytes: optional(number),
  blockSize: optionalOrNull(number),
  /** Bytes that the block contributes. */
  size: optionalOrNull(number),
  /** Otherwise the bytes come from a file that is already on disk. */
  sourceIsRemote: optional(boolean),
}

export const ProgressBlockV1Codec = record(blockFields, 'ProgressBlockV1')
export const ProgressBlockEagerReconstrCodec = ProgressBlockV1Codec

export const ProgressBlockLazyReconstrCodec = record(
  {
    ...blockFields,
    /** Where the bytes wait, relative to the app folder; the file's own path for a block written in place. */
    tempFileName: text,
    /** The block's bytes stand in the file, or in the file's temporary copy. */
    reconstructed: boolean,
  },
  'ProgressBlockLazyReconstr',
)
export type ProgressBlockLazyReconstr = TypeOf<typeof ProgressBlockLazyReconstrCodec>

const fileFields = {
  /** The file stands complete at its final path. */
  committed: boolean,
  /** The file is built from blocks; otherwise it was right already. */
  isDelta: boolean,
  size: optional(number),
  /** The file's temporary copy, relative to the app folder. */
  tempFileName: optionalOrNull(text),
  /** The file at its final path already has its final length. */
  truncatedSync: optional(boolean),
  /** When the file was last changed before it was found right. Whoever changes it later gives it another date. */
  rightSinceMs: optionalOrNull(number),
}

export const ProgressFileEagerReconstrCodec = record(
  { ...fileFields, blocks: dictionary(ProgressBlockEagerReconstrCodec) },
  'ProgressFileEagerReconstr',
)

export const ProgressFileLazyReconstrCodec = record(
  { ...fileFields, blocks: dictionary(ProgressBlockLazyReconstrCodec) },
  'ProgressFileLazyReconstr',
)
export type ProgressFileLazyReconstr = TypeOf<typeof ProgressFileLazyReconstrCodec>

export const LAZY_PROGRESS_VERSION = '1-lazy'

export const ProgressLazyReconstrCodec = both(
  ProgressV1BaseCodec,
  record({ v: literal(LAZY_PROGRESS_VERSION), files: dictionary(ProgressFileLazyReconstrCodec) }),
  'ProgressLazyReconstr',
)
export type ProgressLazyReconstr = TypeOf<typeof ProgressLazyReconstrCodec>

/** What older versions of the hub wrote, and what a verification writes. */
export const ProgressEagerReconstrCodec = refine(
  both(ProgressV1BaseCodec, record({ files: dictionary(ProgressFileEagerReconstrCodec) })),
  'ProgressEagerReconstr',
  (progress) => !('v' in progress) || progress.v !== LAZY_PROGRESS_VERSION,
)

export const ProgressCodec = union(ProgressLazyReconstrCodec, ProgressEagerReconstrCodec)
export type ProgressRecord = TypeOf<typeof ProgressCodec>
export type ProgressFile = ProgressRecord['files'][string]
export type ProgressBlock = ProgressFile['blocks'][string]

export const isLazyProgress = (progress: ProgressRecord): progress is ProgressLazyReconstr =>
  'v' in progress && progress.v === LAZY_PROGRESS_VERSION
