/**
 * Backend requests of the assistant's panel. The assistant's answers don't come from here, but from the main process.
 */
import { voteAIMessage } from '../../../shared/api/assistant-vote/operations.ts'
import { fetchBuildListWithoutVersionId, fetchPlatformList } from '../../../shared/api/builds/operations.ts'
import { fetchChannelList } from '../../../shared/api/channels/operations.ts'
import { fetchNamespaceEventList } from '../../../shared/api/crash-events/operations.ts'
import { fetchUserGroupList, fetchUserList } from '../../../shared/api/users/operations.ts'
import { isRight, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { buildCrashAnalysisLabel, buildCrashIssueId } from '../../../shared/text/mentions.ts'
import type { Mention, MentionSymbol } from '../../../shared/text/mentions.ts'
import { sliceUUID } from '../../../shared/text/strings.ts'
import { fetchState, mutation, retried } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { transformPlatformName } from '../../foundation/vocabulary/constants.ts'

export const useVoteAIMessage = mutation(retried(voteAIMessage))

type Search = (query: string, game: OfGame) => Promise<Result<ExtendedFetchErrors, Omit<Mention, 'type'>[]>>

const MOST_FOUND = 20
const firstPage = { limit: MOST_FOUND, offset: 0 }
const CRASH_DAYS_MS = 90 * 86_400_000

/** Each search returns ids in the form that the assistant's tools expect. */
const searches: Record<MentionSymbol, Search> = {
  async '@'(query, asked) {
    const page = { ...asked, ...firstPage, additionalParams: { query } }
    const [users, groups] = await Promise.all([
      retried(fetchUserList)({ ...page, additionalParams: { query, ...firstPage } }),
      retried(fetchUserGroupList)(page),
    ])
    return right([
      ...(isRight(users) ? users.right.data : []).map((user) => ({
        id: user.userId,
        label: user.displayName || user.emailAddress,
      })),
      ...(isRight(groups) ? groups.right.data : []).map(({ id, name }) => ({ id, label: name })),
    ])
  },
  '#': async (query, asked) =>
    mapRight(await retried(fetchChannelList)({ ...asked, ...firstPage, search: query }), ({ data }) =>
      data.map(({ id, name }) => ({ id, label: name })),
    ),
  $: async (query, asked) => {
    const queryParams = { buildName: query, ...firstPage }
    return mapRight(await retried(fetchBuildListWithoutVersionId)({ ...asked, queryParams }), ({ data }) =>
      data.map(({ id, game_version_id, game_version_name, build_name }) => ({
        id: `versionId:${game_version_id},buildId:${id}`,
        label: [game_version_name, build_name || sliceUUID(id, 1)].filter(Boolean).join(' | '),
      })),
    )
  },
  '*': async (query, { apiAsyncParam, namespace }) =>
    mapRight(
      await retried(fetchPlatformList)({ apiAsyncParam, namespace, offset: 0, limit: 200 }),
      ({ data }) =>
        data
          .filter(({ name }) => name.toLowerCase().includes(query))
          .map(({ id, name, architecture }) => ({
            id: `id:${id},name:${name}`,
            label: `${transformPlatformName(name)} (${architecture})`,
          })),
    ),
  async '!'(query, asked) {
    const nowMs = Date.now()
    const time = {
      startTime: new Date(nowMs - CRASH_DAYS_MS).toISOString(),
      endTime: new Date(nowMs).toISOString(),
    }
    const page = await retried(fetchNamespaceEventList)({ ...asked, ...firstPage, ...time, search: query })
    return mapRight(page, ({ data }) =>
      data.map(({ id, game_version_id, issue_id, exception_message }) => ({
        id: buildCrashIssueId({ gameVersionId: game_version_id, issueId: issue_id, crashId: id }),
        label: buildCrashAnalysisLabel(exception_message),
      })),
    )
  },
}

interface MentionSearch extends OfGame {
  type: MentionSymbol
  query: string
}

/** Searches the people and things that a member can mention to the assistant. */
export const useMentionSearch = fetchState(
  async ({ type, query, ...game }: MentionSearch) =>
    mapRight(await searches[type](query.toLowerCase(), game), (found): Mention[] =>
      found.slice(0, MOST_FOUND).map((one) => ({ type, ...one })),
    ),
  { start: [] as Mention[] },
)
