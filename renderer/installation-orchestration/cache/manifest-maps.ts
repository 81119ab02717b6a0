/**
 * Reads whether the builds of a list can be installed, and their manifests:
 *
 *   const manifests = useManifestMapOfBuildsSystem({ gameId, refreshRate: 8000 })
 *   useEffect(() => void manifests.fetch(buildIds), [manifests.fetch, buildIds])
 */
import { focusManager, replaceEqualDeep, useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useRef, useState } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, isRight, mapRight, right } from '../../../shared/core/result.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { blankCardLogger, reportTo } from '../../foundation/logging/page-logger.ts'
import { useMember } from '../../foundation/state/state.ts'
import { isLostConnection } from '../../page-shell/data/calls/in-bulk.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchMappedBasicAndStatusWithRetry,
  fetchMappedSmartBuildManifestBulk,
} from '../../page-shell/data/calls/manifests.ts'
import { isOutOfReach } from '../../page-shell/data/calls/studio-reach.ts'
import { askOrRecall } from './recent-answers.ts'

interface ManifestKind<Manifest> {
  logName: string
  /**
   * The result lacks unknown builds, and perhaps some that could not be read. The latter are reported to `onFailure`.
   */
  fetch(
    game: OfGame,
    buildIds: string[],
    onFailure: (reply: Reply<unknown>) => unknown,
  ): Promise<Reply<ReadonlyMap<string, Manifest>>>
  isFinal?: (manifest: Manifest) => boolean
}

export interface ManifestMap<Manifest> {
  /** The result of the last fetch. Null before the first. */
  data: Reply<ReadonlyMap<string, Manifest>> | null
  isFetching: boolean
}

/** Returns the old map if nothing has changed, and keeps unchanged entries. */
function keepEqual<Value>(
  known: ReadonlyMap<string, Value>,
  next: ReadonlyMap<string, Value>,
): ReadonlyMap<string, Value> {
  const kept = new Map([...next].map(([id, value]) => [id, replaceEqualDeep(known.get(id), value)]))
  return kept.size === known.size && [...kept].every(([id, value]) => known.get(id) === value) ? known : kept
}

interface FollowOptions<Manifest> {
  game: OfGame
  /** In milliseconds. Below 1, nothing is refreshed. */
  refreshRate: number
  clock?: Clock
  /** Used for the first request, and may return cached results. A refresh always uses `fetch`. */
  ask?: ManifestKind<Manifest>['fetch']
  publish(map: ManifestMap<Manifest>): void
}

const SHORTEST_PAUSE_MS = 1000
const OUTAGE_PAUSE_MS = 60_000

/** How long to wait before a retry. Null if the backend has given a final answer. */
function pauseAfter(reply: Reply<unknown>): number | null {
  // The call has already waited for its timeout, so we retry at once.
  if (isLostConnection(reply)) return 0
  const isRefused = isLeft(reply) && reply.left.load.sign === 'FetchErrorWithResponse'
  return isRefused && isOutOfReach(reply) ? OUTAGE_PAUSE_MS : null
}

export function followManifests<Manifest>(
  { logName, fetch }: ManifestKind<Manifest>,
  { game, refreshRate, clock = systemClock, ask = fetch, publish }: FollowOptions<Manifest>,
) {
  let map: ManifestMap<Manifest> = { data: null, isFetching: false }
  let asked: string[] | null = null
  let newestQuestion = 0
  const change = (next: Partial<ManifestMap<Manifest>>) => publish((map = { ...map, ...next }))
  const log = (step: string, load: object) =>
    blankCardLogger({ ...load, message: `[${logName}] fetchManifestMapImpl${step}` })

  /** Keeps the last result after an error, or if there is a newer request. */
  async function refresh(): Promise<void> {
    const { data, isFetching } = map
    if (isFetching || !asked || !data || isLeft(data)) return
    const question = newestQuestion
    const reply = await fetch(game, asked, () => {})
    if (question !== newestQuestion || isLeft(reply)) return
    const next = keepEqual(data.right, reply.right)
    if (next !== data.right) change({ data: right(next) })
  }
  const stopRefreshing =
    refreshRate > 0
      ? repeat(clock, Math.max(refreshRate, SHORTEST_PAUSE_MS), () =>
          refresh().catch(reportTo('[records] / manifests')),
        )
      : () => {}

  /** Only the result of the newest request is used. */
  async function fetchMap(buildIds: readonly string[]): Promise<void> {
    const question = ++newestQuestion
    log('...', { builds: buildIds.length })
    asked = [...buildIds]
    change({ isFetching: true })
    await read(question, asked)
  }

  /** After an outage, requests the missing builds again for as long as the page is open. */
  async function read(question: number, buildIds: string[], known?: ReadonlyMap<string, Manifest>) {
    const failures: Reply<unknown>[] = []
    const reply = await ask(game, buildIds, (failure) => failures.push(failure))
    if (question !== newestQuestion) return
    const data = known ? mapRight(reply, (found) => new Map([...known, ...found])) : reply
    change({ data, isFetching: false })
    log(' completed.', { dataRight: isRight(data) && data.right.size })
    const pauseMs = [reply, ...failures].map(pauseAfter).find((ms) => ms !== null)
    if (pauseMs === undefined) return
    const found = isRight(data) ? data.right : new Map<string, Manifest>()
    const rest = buildIds.filter((id) => !found.has(id))
    later(pauseMs, question, () => read(question, rest, found))
  }

  function later(pauseMs: number, question: number, work: () => Promise<void>): void {
    clock.after(pauseMs, () => {
      if (question !== newestQuestion) return
      if (focusManager.isFocused()) work().catch(reportTo('[records] / manifests'))
      else later(OUTAGE_PAUSE_MS, question, work)
    })
  }

  return {
    fetch: fetchMap,
    stop(): void {
      newestQuestion += 1
      stopRefreshing()
    },
  }
}

interface Options {
  gameId: string
  /** In milliseconds. */
  refreshRate?: number
}

const manifestMap = <Manifest>(kind: ManifestKind<Manifest>) =>
  function useManifestMap({ gameId, refreshRate = -1 }: Options) {
    const { namespace } = useMember()
    const apiAsyncParam = useAPIAsyncParamContext()
    const client = useQueryClient()
    const [map, setMap] = useState<ManifestMap<Manifest>>({ data: null, isFetching: false })
    const [life, setLife] = useState(0)
    const follower = useRef<ReturnType<typeof followManifests<Manifest>> | null>(null)
    useEffect(() => {
      const game = { apiAsyncParam, namespace, gameId }
      const key = [kind.logName, namespace, gameId]
      const started = followManifests(kind, {
        game,
        refreshRate,
        ask: (_game, ids, onFailure) =>
          askOrRecall(client, {
            key,
            ids,
            isFinal: kind.isFinal,
            fetch: (left) => kind.fetch(game, left, onFailure),
          }),
        publish: setMap,
      })
      follower.current = started
      return () => {
        started.stop()
        setMap({ data: null, isFetching: false })
      }
    }, [client, apiAsyncParam, namespace, gameId, refreshRate, life])
    const fetch = useCallback(async (buildIds: readonly string[]) => follower.current?.fetch(buildIds), [])
    /** Clears the result and starts over. */
    const reset = useCallback(() => setLife((lives) => lives + 1), [])
    return { ...map, fetch, reset }
  }

/** For plain builds: their upload status, and the basic manifest if the files are complete. */
export const useManifestMapOfBuildsSystem = manifestMap({
  logName: 'manifestMapOfBuilds',
  fetch: (game, buildIds) => fetchMappedBasicAndStatusWithRetry({ ...game, buildIds }),
  // The files of a complete build never change.
  isFinal: ({ basic }) => basic !== null,
})

/** For smart builds. Never final, since their launch arguments can change at any time. */
export const useSBManifestMapOfBuildsSystem = manifestMap({
  logName: 'smartbuildManifestMapOfBuilds',
  fetch: (game, buildId, onFailure) => fetchMappedSmartBuildManifestBulk({ ...game, buildId, onFailure }),
})
