/** Where the bytes of an install come from, block by block: the ".datasource" file beside a build. */
import { list, literal, number, record, text, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

const blockDiffFields = {
  uuid: text,
  /** Both blocks are included. */
  startBlock: number,
  endBlock: number,
  /** In bytes. */
  blockSize: number,
}

/** Copied out of the file that is already on disk. */
export const DataSourceV2BlockDiffLocalCodec = record(
  { ...blockDiffFields, remoteSource: literal(false), matchOffset: number },
  'DataSourceV2BlockDiffLocal',
)

/** Fetched from the content store. */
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
    /** Ordered by their first block. */
    blocks: list(DataSourceV2BlockDiffCodec),
    /** Bytes of the remote blocks, each counted whole. */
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
