/** Plain builds: their manifests, upload states, launch arguments and diff caches. */
import {
  boolean,
  dictionary,
  list,
  literal,
  nameOf,
  number,
  optional,
  optionalOrNull,
  record,
  text,
  union,
} from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { confidential } from '../../request/confidential.ts'

export const BuildInfoBasicManifestCodec = record(
  {
    buildId: text,
    platformId: text,
    appId: text,
    /** The size of the installed build in bytes. */
    appSize: number,
    /** Fetch the full manifest with this value as `version`. */
    displayVersion: text,
  },
  'BuildInfoBasicManifest',
)
export type BuildInfoBasicManifest = TypeOf<typeof BuildInfoBasicManifestCodec>

const baseFileFields = {
  /** Relative to the installation folder. */
  path: text,
  /** The id of the stored object that holds the whole file. */
  uuid: text,
  filesize: number,
  /** SHA-256 in lower-case hex. */
  checksum: text,
}
export const BuildInfoBaseFileCodec = record(baseFileFields, 'BuildInfoBaseFile')
export type BuildInfoBaseFile = TypeOf<typeof BuildInfoBaseFileCodec>

export const BuildInfoV2ZsyncFileCodec = record(
  {
    zsyncVersion: text,
    /** The id of the stored zsync control file. */
    uuid: text,
    filename: text,
    blockSize: number,
    length: number,
    seqMatches: number,
    weaksumLength: number,
    strongsumLength: number,
    url: text,
    fileChecksum: text,
    checksum: text,
  },
  'BuildInfoV2ZsyncFile',
)

export const BuildInfoV2FileCodec = record(
  { ...baseFileFields, zsyncFile: BuildInfoV2ZsyncFileCodec },
  'BuildInfoV2File',
)
export type BuildInfoV2File = TypeOf<typeof BuildInfoV2FileCodec>

export const BuildInfoBaseBlockCodec = record({ uuid: text }, 'BuildInfoBaseBlock')

export const BuildInfoV1BlockCodec = record(
  { uuid: text, offset: number, checksum: text, urls: optionalOrNull(list(text)) },
  'BuildInfoV1Block',
)

export const BuildInfoV1FileCodec = record(
  { ...baseFileFields, blocks: list(BuildInfoV1BlockCodec) },
  'BuildInfoV1File',
)

export const LaunchProfilecodec = record({ defaultEntryPoint: text }, 'LaunchProfile')

const manifestFields = {
  buildId: text,
  appId: text,
  baseUrls: list(text),
  displayVersion: text,
  buildInfoVersion: text,
  /** Files of earlier builds. They are deleted when this build is installed. */
  obsoleteFiles: optional(list(record({ path: text }))),
  defaultLaunchProfile: optionalOrNull(LaunchProfilecodec),
  platformId: optionalOrNull(text),
  launchArguments: optional(text),
}

export const BuildInfoV2ManifestCodec = record(
  { ...manifestFields, files: list(BuildInfoV2FileCodec) },
  'BuildInfoV2Manifest',
)
export type BuildInfoV2Manifest = TypeOf<typeof BuildInfoV2ManifestCodec>

export const BuildInfoV1ManifestCodec = record(
  { ...manifestFields, files: list(BuildInfoV1FileCodec) },
  'BuildInfoV1Manifest',
)

/** Decoding looks at the file entries (`zsyncFile` or `blocks`), not at `buildInfoVersion`. */
export const BuildInfoManifestCodec = union(BuildInfoV2ManifestCodec, BuildInfoV1ManifestCodec)
export type BuildInfoManifest = TypeOf<typeof BuildInfoManifestCodec>

export const BuildInfoStatusEnum = Enum('AVAILABLE', 'NOT_FOUND', 'UPLOADING', 'UPLOAD_INCOMPLETE')

export const BuildInfoStatusCodec = record(
  { appId: text, version: text, status: nameOf(BuildInfoStatusEnum) },
  'BuildInfoStatus',
)
export type BuildInfoStatus = TypeOf<typeof BuildInfoStatusCodec>

export const GetBuildinfoStatusBulkResponseCodec = list(BuildInfoStatusCodec)

/** Signed download addresses by object id. Requested ids may be missing. */
export const GenerateBlockDownloadURLsResponseCodec = confidential(
  record({ urls: dictionary(text) }, 'GenerateBlockDownloadURLsResponse'),
)

export const BuildInfoLaunchArgumentCodec = record(
  { defaultLaunchArguments: optional(text) },
  'BuildInfoLaunchArgument',
)

export const DiffingCachingRequestCodec = record(
  {
    appId: text,
    /** The build that the member has now and that `destinationVersion` replaces. */
    sourceVersion: text,
    destinationVersion: text,
    priority: boolean,
  },
  'DiffingCachingRequest',
)

export const DiffingCachingRequestBulkCodec = record(
  { diffCacheRequests: list(DiffingCachingRequestCodec) },
  'DiffingCachingRequestBulk',
)
export type DiffingCachingRequestBulk = TypeOf<typeof DiffingCachingRequestBulkCodec>

export const DiffCacheObjectCodec = record({ filePath: text, diffFile: text }, 'DiffCacheObject')

export const DiffCacheCodec = record(
  {
    summaryFile: text,
    baseUrls: list(text),
    diffCaches: list(DiffCacheObjectCodec),
    inProgress: literal(false),
  },
  'DiffCache',
)
export type DiffCache = TypeOf<typeof DiffCacheCodec>

export const DiffCacheInProgressCodec = record({ inProgress: literal(true) }, 'DiffCacheInProgress')

export const RetrieveDiffCacheResponseCodec = union(DiffCacheCodec, DiffCacheInProgressCodec)
