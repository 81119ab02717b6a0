/** The participants of a channel's playtest. The codecs of schedules and reports are in `channels/records.ts`. */
import { list, record, text } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const PlaytestParticipantCodec = record(
  {
    channel_id: text,
    /** The ids of the participant's play sessions. */
    sessions: list(text),
    user_id: text,
  },
  'PlaytestParticipant',
)
export const PlaytestParticipantResponseCodec = ResponseBodyWithPagination(list(PlaytestParticipantCodec))

/** The backend really spells it `assesment`. */
export const PlaytestPersonaCodec = record(
  { user_id: text, assesment: text, persona_description: text, typing_tools_url: text },
  'PlaytestPersona',
)
export const PlaytestPersonaResponseCodec = ResponseBodyWithPagination(list(PlaytestPersonaCodec))

/** The backend's error code for a schedule whose name is taken. */
export const SCHEDULE_EXISTS = 1190901406
