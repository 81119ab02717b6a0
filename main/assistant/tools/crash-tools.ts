import { fetchGameIssueList } from '../../../shared/api/crash-issues/operations.ts'
import type { IssueFilter } from '../../../shared/api/crash-issues/operations.ts'
import type { GameIssue } from '../../../shared/api/crash-issues/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { inWindow, windowProperties } from './time-window.ts'
import type { HubTool, ToolCall } from './tool.ts'

const MOST_PAGES = 2
const PAGE_LENGTH = 20

/** A page that fails ends the list; what came before it still counts. */
async function listIssues({ apiParam, namespace, input, now }: ToolCall) {
  const gameId = String(input['game_id'])
  const { platform_name: platform, status, is_live: isLive, crash_type: crashType } = input
  const filter = { platform, status, isLive, crashType, sortBy: 'crashes:desc', ...inWindow(input, now) }
  const entries = []
  for (let page = 0; page < MOST_PAGES; page++) {
    const asked = { ...filter, offset: page * PAGE_LENGTH, limit: PAGE_LENGTH } as IssueFilter
    const answer = await APIParamCall.callWithRetry(apiParam, fetchGameIssueList, {
      namespace,
      gameId,
      ...asked,
    })
    if (isLeft(answer)) break
    const { data, paging } = answer.right
    entries.push(...data.map((issue) => describeIssue(issue, gameId)))
    if (!paging.next || data.length < PAGE_LENGTH) break
  }
  return entries
}

const describeIssue = (issue: GameIssue, gameId: string) => ({
  issue_id: issue.issue_id,
  build_id: issue.build_id,
  callstack: issue.callstack,
  crashes: issue.crashes,
  exception_message: issue.exception_message,
  game_version_id: issue.game_version_id,
  game_version_name: issue.game_version_name,
  is_live: issue.is_live,
  issue_created_at: issue.issue_created_at,
  last_appear_time: issue.last_appear_time,
  platform: issue.platform,
  users: issue.users,
  crash_route: `kelvo-hub://games/${gameId}/crash/issue/${issue.issue_id}`,
})

export const getAllCrashIssueList: HubTool = {
  name: 'get_all_crash_issue_list',
  description:
    'Get aggregated crash issues: callstacks, counts, affected users, platform info. Max 3-month timespan; use multiple calls for longer periods. Always inform user of time range.',
  input_schema: {
    type: 'object',
    properties: {
      game_id: { type: 'string', description: 'Game ID' },
      platform_name: {
        type: 'string',
        description:
          'Platform filter. If user specifies platform, call get_platforms first to get exact name.',
      },
      ...windowProperties,
      status: { type: 'string', description: 'Status filter' },
      is_live: { type: 'boolean', description: 'Filter live crashes' },
      crash_type: { type: 'string', description: 'Crash type filter' },
    },
    required: ['game_id', 'start_time', 'end_time'],
  },
  run: listIssues,
}
