/** Bug reports and suggestions that players send from a game. */
import { boolean, list, number, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'
import { confidential } from '../../request/confidential.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { linkedTicketFields } from '../tickets/records.ts'

export { ThirdPartyIssueStatusCodec } from '../tickets/records.ts'

export const feedbackType = Enum('bug', 'suggestion')
export type FeedbackType = NameOf<typeof feedbackType>

export const FeedbackStatusCodec = record(
  {
    snoozed_current_number_occurrence: number,
    snoozed_until_occurrence: number,
    is_resolved: boolean,
    is_snoozed: boolean,
    snoozed_until_time: text,
    resolved_on_game_version_id: text,
  },
  'FeedbackStatus',
)

const feedbackFields = {
  build_id: text,
  created_at: text,
  description: text,
  engine_id: number,
  game_id: text,
  game_version_id: text,
  id: text,
  platform_id: number,
  /** The play session from which the player sent it. */
  session_id: text,
  status: FeedbackStatusCodec,
  title: text,
  /** One of `feedbackType`. */
  type: text,
  updated_at: text,
  ...linkedTicketFields,
  game_version_name: optional(text),
  session_user_name: optional(text),
  session_computer_name: optional(text),
}

/** An item of the feedback list. */
export const FeedbackListCodec = record(
  { ...feedbackFields, iam_display_name: text, iam_user_id: text },
  'FeedbackList',
)
export type FeedbackListItem = TypeOf<typeof FeedbackListCodec>

export const FeedbackListResponseCodec = ResponseBodyWithPagination(list(FeedbackListCodec))

export const FeedbackFileCodec = confidential(
  record({ filepath: text, download_url: text, content_type: text }, 'FeedbackFile'),
)

export const FeedbackCodec = record(
  { ...feedbackFields, files: list(FeedbackFileCodec), third_party_project_name: text },
  'Feedback',
)
export type Feedback = TypeOf<typeof FeedbackCodec>
