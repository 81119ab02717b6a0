/** Who takes part in the playtest of a channel. Schedules and reports are records of the channels. */
import { list, record, text } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const PlaytestParticipantCodec = record(
  {
    channel_id: text,
    /** The ids of the member's play sessions. */
    sessions: list(text),
    user_id: text,
  },
  'PlaytestParticipant',
)
export const PlaytestParticipantResponseCodec = ResponseBodyWithPagination(list(PlaytestParticipantCodec))

/** The misspelt key is the backend's own. */
export const PlaytestPersonaCodec = record(
  { user_id: text, assesment: text, persona_description: text, typing_tools_url: text },
  'PlaytestPersona',
)
export const PlaytestPersonaResponseCodec = ResponseBodyWithPagination(list(PlaytestPersonaCodec))

/** The error code with which the backend refuses a second schedule of the same name. */
export const SCHEDULE_EXISTS = 1190901406
