import { sendSampleEvent } from '../../../../shared/api/crash-events/operations.ts'
import {
  fetchCrashCountHistogram,
  fetchGameIssueList,
  fetchIssue,
} from '../../../../shared/api/crash-issues/operations.ts'
import { sleep } from '../../../../shared/core/clock.ts'
import { isRight } from '../../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

const LOOKS = 5
const LOOK_AGAIN_MS = 30_000

export const useIssue = fetchState(retried(fetchIssue), screenErrors)
export const useCrashCountHistogram = fetchState(retried(fetchCrashCountHistogram), freshErrors)
export const useGameIssueList = fetchState(retried(fetchGameIssueList), {
  ...screenErrors,
  overlaps: true,
  isEnough: ({ data }) => data.length > 0,
})

interface SampleCrash extends Caller {
  namespace: string
  gameId: string
  buildId: string
  gameVersionId: string
}

/** Ends when the crash stands in the game's issues, or after two minutes. */
export const useSendSampleCrash = mutation(async (crash: SampleCrash) => {
  const sent = await once(sendSampleEvent)(crash)
  for (let looks = 1; isRight(sent); looks++) {
    const issues = await retried(fetchGameIssueList)({ ...crash, limit: 1, offset: 0 })
    if (looks === LOOKS || (isRight(issues) && issues.right.data.length > 0)) break
    await sleep(LOOK_AGAIN_MS)
  }
  return sent
}, screenErrors)
