/** Issues. An issue groups the crashes that have the same cause. */
import { boolean, list, nullable, number, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { CrashCallstackCodec } from '../crash-events/records.ts'
import { linkedTicketFields } from '../tickets/records.ts'

export { ThirdPartyIssueStatusCodec } from '../tickets/records.ts'

export const IssueStatusCodec = record(
  {
    archive: boolean,
    assign: text,
    ignore: boolean,
    resolve: text,
    resolution: text,
    is_resolved: boolean,
    is_snoozed: boolean,
    resolved_on_game_version_id: text,
    snoozed_current_number_occurrence: number,
    snoozed_until_occurrence: number,
    snoozed_until_time: text,
  },
  'IssueStatus',
)
export type IssueStatus = TypeOf<typeof IssueStatusCodec>

export const IssueCodec = record(
  {
    crashes: number,
    exception_message: text,
    users: number,
    issue_id: text,
    status: IssueStatusCodec,
    first_appear_time: text,
    first_appear_version: text,
    last_appear_time: text,
    last_appear_version: text,
    ...linkedTicketFields,
    third_party_project_name: text,
  },
  'Issue',
)
export type Issue = TypeOf<typeof IssueCodec>

export const CrashCountHistogramCodec = record(
  { crash_count: number, crash_period: text },
  'CrashCountHistogram',
)

export const CrashHistogramCodec = record(
  { issue_id: text, crash_histogram: list(CrashCountHistogramCodec) },
  'CrashHistogram',
)

export const VersionIssueSummaryCodec = record(
  { crashes: number, game_id: text, game_name: text, issues: number, users: number },
  'VersionIssueSummary',
)

const listedFields = {
  issue_id: text,
  /** The build that crashed last. */
  build_id: text,
  exception_message: text,
  crashes: number,
  users: number,
  last_appear_time: text,
  platform: text,
  game_version_id: text,
  game_version_name: text,
  /** The frame that lists show. */
  callstack: CrashCallstackCodec,
  issue_created_at: text,
}

export const NamespaceIssueCodec = record(
  { ...listedFields, game_id: text, game_name: text, editor_build: boolean },
  'NamespaceIssue',
)

export const GameIssueCodec = record(
  {
    ...listedFields,
    status: IssueStatusCodec,
    ...linkedTicketFields,
    /** The issue comes from a live build. */
    is_live: boolean,
  },
  'GameIssue',
)
export type GameIssue = TypeOf<typeof GameIssueCodec>

export const AffectedVersionByIssueCodec = record(
  {
    created_at: text,
    updated_at: text,
    deleted_at: nullable(text),
    id: text,
    game_id: text,
    version_string: text,
    selected_profile_name: text,
    branch_name: text,
  },
  'AffectedVersionByIssue',
)

export const AffectedUserByIssueCodec = record(
  { computer_name: text, user_id: text, user_name: text },
  'AffectedUserByIssue',
)

/** The issue's position in the game's issue list. It is used to find the previous and the next issue. */
export const IssueOffsetCodec = record({ offset: number }, 'IssueOffset')

export const NamespaceIssueListResponseCodec = ResponseBodyWithPagination(list(NamespaceIssueCodec))
export const GameIssueListResponseCodec = ResponseBodyWithPagination(list(GameIssueCodec))
export const AffectedVersionResponseCodec = ResponseBodyWithPagination(list(AffectedVersionByIssueCodec))
export const AffectedUserByIssueResponseCodec = ResponseBodyWithPagination(list(AffectedUserByIssueCodec))
