/** How far members have come with their first steps, and their studios with their first game. */
import { useQueryClient } from '@tanstack/react-query'

import {
  createGameSetup,
  fetchGameSetupLatest,
  fetchGameSetups,
} from '../../../shared/api/game-setups/operations.ts'
import {
  addOnboardingStates,
  fetchLatestOnboardingState,
  fetchOnboardingStates,
} from '../../../shared/api/tenant-manager/operations.ts'
import type { GameSetup, NewGameSetup } from '../../../shared/api/game-setups/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import {
  cachedQuery,
  editNow,
  mutation,
  nullIfMissing,
  once,
  onlyAs,
  retried,
} from '../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMember } from '../../foundation/state/state.ts'
import type { Reply } from './calls/in-bulk.ts'
import { isTourRecorded, judgeFirstSteps } from './onboarding-flags.ts'
import { useTenantStatusByNamespace } from './tenant.ts'

// The hub itself records each step, and then reads these again.
const options = { failsWith: 'failure', outlives: true, freshForMs: Infinity } as const

const useOnboardingStates = cachedQuery(
  'onboardingStates',
  nullIfMissing(once(fetchOnboardingStates)),
  options,
)
const useLatestOnboardingState = cachedQuery(
  'latestOnboardingState',
  nullIfMissing(once(fetchLatestOnboardingState)),
  options,
)
const readLatestSetup = nullIfMissing(once(fetchGameSetupLatest))

const isUnreadable = (reply: Reply<unknown>): boolean =>
  isLeft(reply) && reply.left.load.sign === 'FetchErrorDecode'

/** Null also for a set-up that this hub cannot read: a newer web console may save answers that it does not know. */
export async function fetchNewestSetup(asked: OfNamespace): Promise<Reply<GameSetup | null>> {
  const latest = await readLatestSetup(asked)
  return isUnreadable(latest) ? right(null) : latest
}

export const useGameSetupLatest = cachedQuery('gameSetupLatest', fetchNewestSetup, options)
export const useGameSetups = cachedQuery('gameSetups', nullIfMissing(once(fetchGameSetups)), options)

export interface NewestSetup {
  /** Null while the studio has none. */
  id: string | null
}

interface AnswersToSave extends OfNamespace {
  bodyParams: NewGameSetup
  /** The newest set-up when the wizard opened. */
  begun: NewestSetup
  userId: string
}

/**
 * Each save adds a record, and the newest one stands for the namespace. A save is refused once if a colleague has saved
 * or finished a set-up since the wizard opened, or if this hub cannot read theirs. The next try replaces it.
 */
export const useAddGameSetupState = mutation(({ begun, userId, ...setup }: AnswersToSave) =>
  editNow<NewestSetup, NewestSetup, unknown>({
    showsTheirs: true,
    async read() {
      const { apiAsyncParam, namespace } = setup
      const latest = await readLatestSetup({ apiAsyncParam, namespace })
      if (isUnreadable(latest)) return right({ id: 'unreadable' })
      return mapRight(latest, (newest) => ({
        id: newest && newest.created_by !== userId ? newest.id : begun.id,
      }))
    },
    begun,
    wanted: { id: 'new' },
    write: () => once(createGameSetup)(setup),
  }),
)

export function useReadSetupsAgain() {
  const client = useQueryClient()
  return () =>
    Promise.all(
      [useGameSetupLatest, useGameSetups].map(({ key }) => client.invalidateQueries({ queryKey: key })),
    )
}

const addStep = retried(addOnboardingStates)
const readLatestStep = nullIfMissing(retried(fetchLatestOnboardingState))

interface Query<T, E> {
  data: T | undefined
  error: E | null
  isPlaceholderData: boolean
}

/** Ignores placeholder data, which belongs to the previous namespace. */
const known = <T, E>({ data, isPlaceholderData }: Query<T, E>): T | undefined =>
  isPlaceholderData ? undefined : data

/** A failure counts only while there is no earlier answer. */
const failureOf = <T, E>(query: Query<T, E>): E | null => (known(query) === undefined ? query.error : null)

const isUnknown = (query: Query<unknown, unknown>): boolean => known(query) === undefined && !query.error

/** Tells which help the member needs with their first steps in a namespace. */
export function useOnboardingInfo({ namespace, enabled = true }: { namespace: string; enabled?: boolean }) {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  // While the studio is down, an entry is retried, and somebody else may sign in meanwhile.
  const caller = onlyAs(useMember().user.userId, { apiAsyncParam })
  const asked = { namespace, application: 'hub', enabled } as const
  const journal = useOnboardingStates(asked)
  const latest = useLatestOnboardingState(asked)
  const tenantStatus = useTenantStatusByNamespace({ namespace })
  const latestSetup = useGameSetupLatest({ namespace })
  const finishedSetups = useGameSetups({ namespace, queryParams: { inProgress: false } })

  const status = known(tenantStatus)
  const addOnboardingState = (step: { stateName: string; isSkipped: boolean }) =>
    addStep({ ...caller, namespace, application: 'hub', ...step })

  /** Records nothing once the first tour has ended. The member may have finished it on another machine. */
  async function addTourStep(name: string): Promise<Reply<unknown>> {
    const newest = await readLatestStep({ ...caller, namespace, application: 'hub' })
    if (isLeft(newest) || !isTourRecorded(newest.right)) return newest
    return addOnboardingState({ stateName: `TOUR_${name}`, isSkipped: false })
  }

  const flags = judgeFirstSteps({
    journal: known(journal),
    latest: known(latest),
    version: status?.data.version,
    latestSetup: known(latestSetup),
    finishedSetups: known(finishedSetups)?.data,
  })
  return {
    ...flags,
    isNeedShowWelcome: flags.isNeedShowWelcome && !latest.isFetching,
    isTourRecorded: isTourRecorded(known(latest)),
    isLoading: [journal, latest, tenantStatus].some(isUnknown),
    // Set-ups that cannot be read only hide a banner, so they are no error here.
    error: failureOf(journal) ?? failureOf(latest) ?? failureOf(tenantStatus)?.error ?? null,
    tenantStatus: status,
    /** When the newest step was recorded; null before the first one. */
    latestStepTime: known(latest)?.created_at ?? null,
    /** Updates the flags after a new step. */
    refetch: () => Promise.all([journal.refetch(), latest.refetch(), tenantStatus.refetch()]),
    addOnboardingState,
    addTourStep,
  }
}
