/** Metadata: named values and files attached to versions, builds and play sessions. */
import { list, nothing, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'
import { confidential } from '../../request/confidential.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** The hub uses only "buildAttachment". */
export const METADATA_TYPE = Enum('performanceTest', 'sniffTest', 'buildLog', 'utrace', 'buildAttachment')
export type MetadataType = NameOf<typeof METADATA_TYPE>

export const METADATA_KEY = Enum('lighting')

export const BUILD_METADATA_TEST_RESULT = Enum('passed', 'failed', 'error', 'nodata')

const metadataFields = {
  id: text,
  /** One of `METADATA_TYPE`. */
  type: text,
  filename: text,
  header: text,
  footer: text,
  path: text,
  /** The download address. In the reply to a new attachment, it is the upload address. */
  url: text,
  created_at: text,
  updated_at: text,
  deleted_at: nullable(text),
}

export const VersionMetadataCodec = confidential(
  record({ ...metadataFields, build_id: nothing, game_version_id: text }, 'VersionMetadata'),
)

/** An item of a build's metadata list. */
export const BuildMetadataCodec = confidential(
  record({ ...metadataFields, build_id: text, game_version_id: nothing }, 'BuildMetadata'),
)
export type BuildMetadata = TypeOf<typeof BuildMetadataCodec>

export const BuildMetadataWithURLCodec = confidential(
  record(
    { ...metadataFields, build_id: text, game_version_id: nullable(text), key: text, value: text },
    'BuildMetadataWithURL',
  ),
)

export const BuildMetadataByIdCodec = confidential(
  record(
    { ...metadataFields, build_id: text, game_version_id: nullable(text), key: nullable(text), value: text },
    'BuildMetadataById',
  ),
)

export const SessionMetadataWithURLCodec = confidential(
  record(
    {
      ...metadataFields,
      build_id: nullable(text),
      game_version_id: nullable(text),
      session_id: text,
      key: nullable(text),
      value: text,
    },
    'SessionMetadataWithURL',
  ),
)

export const SessionMetadataResponseCodec = ResponseBodyWithPagination(list(SessionMetadataWithURLCodec))
