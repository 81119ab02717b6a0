/** Playtests of the playtest service. For playtest channels, see `channel-playtests`. */
import { boolean, list, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** A build under test, with the scripts that run before and after the game. */
export const PlaytestBuildCodec = record({ id: text, post_script: text, pre_script: text }, 'PlaytestBuild')

export const PlaytestCodec = record(
  {
    id: text,
    game_id: text,
    name: text,
    builds: list(PlaytestBuildCodec),
    description: text,
    started: boolean,
    created_at: text,
    updated_at: text,
    started_at: nullable(text),
    stopped_at: nullable(text),
    deleted_at: nullable(text),
  },
  'Playtest',
)
export type Playtest = TypeOf<typeof PlaytestCodec>

export const PlaytestCreationPayloadCodec = record(
  { name: text, builds: list(PlaytestBuildCodec), description: text },
  'PlaytestCreationPayload',
)
export type PlaytestCreationPayload = TypeOf<typeof PlaytestCreationPayloadCodec>

export const GetPlaytestListResponseCodec = ResponseBodyWithPagination(list(PlaytestCodec))
