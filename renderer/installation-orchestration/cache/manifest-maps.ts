/**
 * Whether the builds of a list can be installed, and by which manifest:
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
  /** Builds that the backend does not know are left out, and may be those of which it could not tell now. */
  fetch(
    game: OfGame,
    buildIds: string[],
    onFailure: (reply: Reply<unknown>) => unknown,
  ): Promise<Reply<ReadonlyMap<string, Manifest>>>
  isFinal?: (manifest: Manifest) => boolean
}

export interface ManifestMap<Manifest> {
  /** Of the last fetch; null before the first. */
  data: Reply<ReadonlyMap<string, Manifest>> | null
  isFetching: boolean
}

/** The old map when nothing in it has changed, and every old entry that is still the same. */
function keepEqual<Value>(
  known: ReadonlyMap<string, Value>,
  next: ReadonlyMap<string, Value>,
): ReadonlyMap<string, Value> {
  const kept = new Map([...next].map(([id, value]) => [id, replaceEqualDeep(known.get(id), value)]))
  return kept.size === known.size && [...kept].every(([id, value]) => known.get(id) === value) ? known : kept
}

interface FollowOptions<Manifest> {
  game: OfGame
  /** In milliseconds; none below 1. */
  refreshRate: number
  clock?: Clock
  /** For the questions of screens, which may be answered already. A refresh asks the backend itself. */
  ask?: ManifestKind<Manifest>['fetch']
  publish(map: ManifestMap<Manifest>): void
}

const SHORTEST_PAUSE_MS = 1000
const OUTAGE_PAUSE_MS = 60_000

/** Null after the backend's own word about a build, which stays as it is. */
function pauseAfter(reply: Reply<unknown>): number | null {
  // Such a call has taken its time.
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

  /** A failure keeps what is known, and a new question goes before. */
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

  /** Of several questions the newest one is answered. */
  async function fetchMap(buildIds: readonly string[]): Promise<void> {
    const question = ++newestQuestion
    log('...', { builds: buildIds.length })
    asked = [...buildIds]
    change({ isFetching: true })
    await read(question, asked)
  }

  /** What an outage has left out is asked for again, for as long as somebody waits for it. */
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
    /** Forgets everything. */
    const reset = useCallback(() => setLife((lives) => lives + 1), [])
    return { ...map, fetch, reset }
  }

/** Of plain builds: how far their files are, and the basic manifest of those that are there. */
export const useManifestMapOfBuildsSystem = manifestMap({
  logName: 'manifestMapOfBuilds',
  fetch: (game, buildIds) => fetchMappedBasicAndStatusWithRetry({ ...game, buildIds }),
  // The files of a complete build stay as they are.
  isFinal: ({ basic }) => basic !== null,
})

/** Their launch arguments can change at any time. */
export const useSBManifestMapOfBuildsSystem = manifestMap({
  logName: 'smartbuildManifestMapOfBuilds',
  fetch: (game, buildId, onFailure) => fetchMappedSmartBuildManifestBulk({ ...game, buildId, onFailure }),
})
