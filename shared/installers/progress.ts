/** The ".progress" file next to a build. It stores how far the install is. */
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
    /** The keys are paths relative to the build's folder. */
    obsoleteFiles: dictionary(ProgressObsoleteFileCodec),
    /** Data of the caller that requested the install. Stored unchanged. */
    additionalExternalData: optional(dictionary(text)),
    /** When a verification last confirmed this state, in milliseconds since 1970. */
    verifiedMs: optional(number),
  },
  'ProgressV1Base',
)

const blockFields = {
  /** All bytes of the block have been written. */
  written: boolean,
  writtenBytes: optional(number),
  blockSize: optionalOrNull(number),
  /** The part of the block that belongs to the file, in bytes. */
  size: optionalOrNull(number),
  /** True for a block that is downloaded, false for one that is copied from a file on disk. */
  sourceIsRemote: optional(boolean),
}

export const ProgressBlockV1Codec = record(blockFields, 'ProgressBlockV1')
export const ProgressBlockEagerReconstrCodec = ProgressBlockV1Codec

export const ProgressBlockLazyReconstrCodec = record(
  {
    ...blockFields,
    /**
     * The file that holds the block until it is put in place, relative to the build's folder. A block that is written
     * in place has the path of its own file.
     */
    tempFileName: text,
    /** The block is in its place in the file or in the file's temporary copy. */
    reconstructed: boolean,
  },
  'ProgressBlockLazyReconstr',
)
export type ProgressBlockLazyReconstr = TypeOf<typeof ProgressBlockLazyReconstrCodec>

const fileFields = {
  /** The file is complete and at its final path. */
  committed: boolean,
  /** True if the file is built from blocks, false if the existing file was already right. */
  isDelta: boolean,
  size: optional(number),
  /** The temporary copy of the file, relative to the build's folder. */
  tempFileName: optionalOrNull(text),
  /** The file at the final path already has its final length. */
  truncatedSync: optional(boolean),
  /**
   * The file's modification time when its content was last found right. If the time differs later, the file has been
   * changed.
   */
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

/** The format of older hub versions. Verifications still write it. */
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
