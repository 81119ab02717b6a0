/** The games of a studio. */
import { boolean, list, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { JiraStatusCodec } from '../project-boards/records.ts'

export const OrganizationCodec = record(
  {
    created_at: text,
    deleted_at: nullable(text),
    id: text,
    name: text,
    namespace: text,
    updated_at: text,
  },
  'Organization',
)
export type Organization = TypeOf<typeof OrganizationCodec>

export const GameCodec = record(
  {
    updated_at: text,
    created_at: text,
    id: text,
    name: text,
    organization: OrganizationCodec,
    /** The id of the game setup that created the game. */
    game_setup_id: nullable(text),
    deleted_at: nullable(text),
    organization_id: text,
    external_game_id: text,
    description: text,
    /** The issue tracker that the game is linked to: "atlassian" or "jiraserver". */
    third_party_platform_name: text,
    third_party_project_id: text,
    third_party_project_name: text,
    third_party_resolved_status: nullable(JiraStatusCodec),
    third_party_active_status: nullable(JiraStatusCodec),
    /** The namespace's default game. It can't have channels. */
    is_default: boolean,
  },
  'Game',
)
export type Game = TypeOf<typeof GameCodec>

export const NewGameCodec = record(
  { description: text, external_game_id: text, id: text, name: text, game_version_id: text },
  'NewGame',
)
export type NewGame = TypeOf<typeof NewGameCodec>

export const UserSelectedGameCodec = record({ id: text, name: text }, 'UserSelectedGame')

export const GetGameListResponseCodec = ResponseBodyWithPagination(list(GameCodec))

/** A build's `engine_name`, trimmed and in lower case. */
export const EngineName = Enum('unrealengine', 'unity', 'ios')

export const GameSortBy = Enum('name:asc', 'name:desc', 'created_at:asc', 'created_at:desc')
export type GameSortBy = NameOf<typeof GameSortBy>
