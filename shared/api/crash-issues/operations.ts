import { anything } from '../../core/codec.ts'
import { operation, rest } from '../operation/operation.ts'
import { ticketLinkBody } from '../tickets/requests.ts'
import {
  AffectedUserByIssueResponseCodec,
  AffectedVersionResponseCodec,
  CrashHistogramCodec,
  GameIssueListResponseCodec,
  IssueCodec,
  IssueOffsetCodec,
  NamespaceIssueListResponseCodec,
  VersionIssueSummaryCodec,
} from './records.ts'

const NAMESPACE = 'crashreporter/namespaces/{namespace}'
const GAME = `${NAMESPACE}/games/{gameId}`
const ISSUE = `${GAME}/issues/{issueId}`

export interface IssueFilter {
  limit?: number
  offset?: number
  /** A field and a direction, such as "crashes:desc". */
  sortBy?: string
  /** ISO 8601 in UTC, with milliseconds. */
  startTime?: string
  endTime?: string
  platform?: string
  status?: 'all' | 'active' | 'resolved' | 'snoozed'
  isLive?: boolean
  crashType?: string
  buildId?: string
  gameVersionId?: string
  search?: string
  /** Bypasses the service's cache. */
  forceFetch?: boolean
}

export const fetchIssue = operation(`GET ${ISSUE}`, IssueCodec)

export const fetchCrashCountHistogram = operation(`GET ${ISSUE}/crash-histogram`, CrashHistogramCodec, {
  query: rest<IssueFilter>(),
})

export const fetchVersionIssueSummary = operation(
  `GET ${GAME}/versions/{gameVersionId}/summary`,
  VersionIssueSummaryCodec,
)

export const linkTicketToIssue = operation(`PATCH ${ISSUE}`, anything, { body: ticketLinkBody })

export const fetchNamespaceIssueList = operation(`GET ${NAMESPACE}/issues`, NamespaceIssueListResponseCodec, {
  query: rest<IssueFilter>(),
})

export const fetchGameIssueList = operation(`GET ${GAME}/issues`, GameIssueListResponseCodec, {
  query: rest<IssueFilter>(),
})

export interface IssueSearch {
  limit?: number
  offset?: number
  search?: string
}

export const fetchAffectedVersionByIssue = operation(`GET ${ISSUE}/versions`, AffectedVersionResponseCodec, {
  query: rest<IssueSearch>(),
})

export const fetchAffectedUserByIssueList = operation(
  `GET ${ISSUE}/users`,
  AffectedUserByIssueResponseCodec,
  { query: rest<IssueSearch>() },
)

export const fetchGameIssueOffset = operation(`GET ${ISSUE}/offset`, IssueOffsetCodec, {
  query: rest<IssueFilter>(),
})

export interface Resolution {
  issue_id: string
  is_resolved: boolean
  is_snoozed: boolean
  /** The version that fixes the issue. */
  resolved_on_game_version_id?: string
}

/** Resolves or reopens issues. */
export const updateBulkTicketStatus = operation(`PATCH ${GAME}/issues/status`, anything, {
  body: ({ issues }: { issues: Resolution[] }) => issues,
})
