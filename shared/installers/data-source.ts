/**
 * The ".datasource" file next to a build. It says for each block of a file whether to download it or to copy it from
 * disk.
 */
import { list, literal, number, record, text, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

const blockDiffFields = {
  uuid: text,
  /** `startBlock` and `endBlock` are both inclusive. */
  startBlock: number,
  endBlock: number,
  /** In bytes. */
  blockSize: number,
}

/** A block that is copied from the existing file. */
export const DataSourceV2BlockDiffLocalCodec = record(
  { ...blockDiffFields, remoteSource: literal(false), matchOffset: number },
  'DataSourceV2BlockDiffLocal',
)

/** A block that is downloaded. */
export const DataSourceV2BlockDiffRemoteCodec = record(
  { ...blockDiffFields, remoteSource: literal(true) },
  'DataSourceV2BlockDiffRemote',
)

export const DataSourceV2BlockDiffCodec = union(
  DataSourceV2BlockDiffLocalCodec,
  DataSourceV2BlockDiffRemoteCodec,
)
export type DataSourceV2BlockDiff = TypeOf<typeof DataSourceV2BlockDiffCodec>

export const DataSourceV2FileCodec = record(
  {
    path: text,
    uuid: text,
    filesize: number,
    /** SHA-256 in lower-case hex. */
    checksum: text,
    /** Sorted by `startBlock`. */
    blocks: list(DataSourceV2BlockDiffCodec),
    /** The size of all blocks to download, in bytes. A partly filled last block counts as a full one. */
    diffFilesize: number,
  },
  'DataSourceV2File',
)
export type DataSourceV2File = TypeOf<typeof DataSourceV2FileCodec>

export const DataSourceV2Codec = record(
  { buildInfoVersion: literal('2'), baseUrls: list(text), files: list(DataSourceV2FileCodec) },
  'DataSourceV2',
)
export type DataSourceV2 = TypeOf<typeof DataSourceV2Codec>

export const DataSourceCodec = DataSourceV2Codec
export type DataSource = DataSourceV2
