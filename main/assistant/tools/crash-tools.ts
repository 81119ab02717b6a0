import { writeCallstack } from '../../../shared/api/crash-events/callstack.ts'
import { fetchCrashEvent, fetchNamespaceEventList } from '../../../shared/api/crash-events/operations.ts'
import type { CrashCallstack, CrashEvent, Event } from '../../../shared/api/crash-events/records.ts'
import { fetchGameIssueList } from '../../../shared/api/crash-issues/operations.ts'
import type { IssueFilter } from '../../../shared/api/crash-issues/operations.ts'
import type { GameIssue } from '../../../shared/api/crash-issues/records.ts'
import { sliceUUID } from '../../../shared/text/strings.ts'
import { gatherPages, noMorePages } from './gather.ts'
import { flagProperty, gameProperty, hubTool, textProperty, timeWindow } from './tool.ts'
import { GetPlatformsToolDescription } from './version-tools.ts'

const platform = {
  platform_name: textProperty(
    `Platform filter. If user specifies platform, call ${GetPlatformsToolDescription.name} first to get exact name.`,
  ),
}

/** A link that opens the crash in the hub. */
const routeOf = (gameId: string, issueId: string, query = ''): string =>
  `kelvo-hub://games/${gameId}/crash/issue/${issueId}${query}`

const LONGEST_TEXT = 1000

/** Games send texts of any length, and one very long text would leave no room for the other crashes. */
const shorten = (text: string): string => text.slice(0, LONGEST_TEXT)

const shortenFrame = (frame: CrashCallstack): CrashCallstack => ({
  ...frame,
  function: shorten(frame.function),
  location: shorten(frame.location),
  module: shorten(frame.module),
})

const describeIssue = (issue: GameIssue, gameId: string) => ({
  issue_id: issue.issue_id,
  build_id: issue.build_id,
  callstack: shortenFrame(issue.callstack),
  crashes: issue.crashes,
  exception_message: shorten(issue.exception_message),
  game_version_id: issue.game_version_id,
  game_version_name: issue.game_version_name,
  is_live: issue.is_live,
  issue_created_at: issue.issue_created_at,
  last_appear_time: issue.last_appear_time,
  platform: issue.platform,
  users: issue.users,
  crash_route: routeOf(gameId, issue.issue_id),
})

export const GetAllCrashIssueListToolDescription = hubTool({
  name: 'get_all_crash_issue_list',
  description:
    'Get aggregated crash issues: callstacks, counts, affected users, platform info. Max 3-month timespan; use multiple calls for longer periods. Always inform user of time range.',
  properties: {
    ...gameProperty,
    ...platform,
    ...timeWindow,
    status: textProperty('Status filter'),
    is_live: flagProperty('Filter live crashes'),
    crash_type: textProperty('Crash type filter'),
  },
  required: ['game_id', 'start_time', 'end_time'],
  async run({ ask, namespace, input }) {
    const gameId = input.game_id
    const filter = {
      platform: input.platform_name,
      status: input.status as IssueFilter['status'],
      isLive: input.is_live,
      crashType: input.crash_type,
      sortBy: 'crashes:desc',
      startTime: input.start_time,
      endTime: input.end_time,
    }
    const issues = await gatherPages((page) =>
      ask(fetchGameIssueList, { namespace, gameId, ...page, ...filter }).catch(noMorePages),
    )
    return issues.map((issue) => describeIssue(issue, gameId))
  },
})

const describeEvent = (event: Event, gameId: string) => ({
  id: event.id,
  build_id: event.build_id,
  build_name: event.build_name,
  callstack: shortenFrame(event.callstack),
  computer_name: event.computer_name,
  crash_guid: event.crash_guid,
  crash_type: event.crash_type,
  editor_build: event.editor_build,
  engine_name: event.engine_name,
  exception_message: shorten(event.exception_message),
  game_version_name: event.game_version_name,
  platform_name: event.platform_name,
  time_occurrence: event.time_occurrence,
  user_id: event.user_id,
  user_name: event.user_name,
  crash_route: routeOf(gameId, event.issue_id, `?eventId=${event.id}&versionId=${event.game_version_id}`),
})

export const GetAllCrashEventListToolDescription = hubTool({
  name: 'get_all_crash_event_list',
  description:
    'Get individual crash events: user info, build details, metadata. Max 3-month timespan; use multiple calls for longer periods. Always inform user of time range.',
  properties: {
    ...gameProperty,
    ...platform,
    search_keywords: textProperty('Keywords to filter events'),
    ...timeWindow,
  },
  required: ['game_id', 'start_time', 'end_time'],
  async run({ ask, namespace, input }) {
    const gameId = input.game_id
    const filter = {
      platform: input.platform_name,
      search: input.search_keywords,
      startTime: input.start_time,
      endTime: input.end_time,
    }
    const events = await gatherPages((page) =>
      ask(fetchNamespaceEventList, { namespace, gameId, ...page, ...filter }).catch(noMorePages),
    )
    return events.map((event) => describeEvent(event, gameId))
  },
})

const describeCrash = (event: CrashEvent, gameId: string, issueId: string) => ({
  exception_message: shorten(event.exception_message),
  engine: `${event.engine_name} ${event.engine_version}`,
  platform: `${event.platform_name} ${event.platform_architecture}`,
  version_name: event.game_version_name,
  build_name: event.build_name || sliceUUID(event.build_id, 1),
  stacktrace: `<Stacktrace>\n${writeCallstack(event.callstacks)}\n</Stacktrace>`,
  user_name: event.user_name || event.computer_name,
  crash_route: routeOf(gameId, issueId, `?versionId=${event.game_version_id}&eventId=${event.event_id}`),
})

export const GetCrashDetailToolDescription = hubTool({
  name: 'get_crash_detail',
  description: 'Get specific crash details: stacktrace, exception, engine info, user data.',
  properties: {
    ...gameProperty,
    version_id: textProperty('Version ID'),
    issue_id: textProperty('Issue ID'),
    event_id: textProperty('Event ID'),
  },
  required: ['game_id', 'version_id', 'issue_id', 'event_id'],
  async run({
    ask,
    namespace,
    input: { game_id: gameId, version_id, issue_id: issueId, event_id: eventId },
  }) {
    const names = { namespace, gameId, gameVersionId: version_id, issueId, eventId }
    return describeCrash(await ask(fetchCrashEvent, names), gameId, issueId)
  },
})
