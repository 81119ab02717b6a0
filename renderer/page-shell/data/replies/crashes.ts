import { sendSampleEvent } from '../../../../shared/api/crash-events/operations.ts'
import {
  fetchAffectedUserByIssueList,
  fetchAffectedVersionByIssue,
  fetchCrashCountHistogram,
  fetchGameIssueList,
  fetchGameIssueOffset,
  fetchIssue,
} from '../../../../shared/api/crash-issues/operations.ts'
import { sleep } from '../../../../shared/core/clock.ts'
import { isRight } from '../../../../shared/core/result.ts'
import {
  endlessList,
  fetchState,
  mutation,
  nullIfMissing,
  once,
  retried,
} from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

const LOOKS = 5
const LOOK_AGAIN_MS = 30_000

export const useIssue = fetchState(retried(fetchIssue), freshErrors)
export const useCrashCountHistogram = fetchState(retried(fetchCrashCountHistogram), freshErrors)
export const useGameIssueList = fetchState(nullIfMissing(retried(fetchGameIssueList)), {
  ...freshErrors,
  overlaps: true,
  isEnough: (issues) => issues !== null && issues.data.length > 0,
})

/** The position of the issue in the game's list. */
export const useIssueOffset = fetchState(retried(fetchGameIssueOffset), freshErrors)

export const useAffectedVersionList = endlessList(
  'affectedVersions',
  retried(fetchAffectedVersionByIssue),
  ({ id }) => id,
)
export const useAffectedUserByIssueList = endlessList(
  'affectedUsers',
  retried(fetchAffectedUserByIssueList),
  ({ computer_name, user_name, user_id }) => JSON.stringify([computer_name, user_name, user_id]),
)

interface SampleCrash extends OfGame {
  buildId: string
  gameVersionId: string
}

/** Resolves once the crash appears in the game's issues, or after two minutes. */
export const useSendSampleCrash = mutation(async (crash: SampleCrash) => {
  const sent = await once(sendSampleEvent)(crash)
  for (let looks = 1; isRight(sent); looks++) {
    const issues = await retried(fetchGameIssueList)({ ...crash, limit: 1, offset: 0 })
    if (looks === LOOKS || (isRight(issues) && issues.right.data.length > 0)) break
    await sleep(LOOK_AGAIN_MS)
  }
  return sent
}, screenErrors)
