/** Everything that is installed on this machine, with the backend's records. */
import { replaceEqualDeep } from '@tanstack/react-query'
import { useCallback, useEffect, useMemo, useState } from 'react'

import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useIdenticalBuildLayer } from '../identical-build-layer.ts'
import type { BuildBinding, InstalledMirrors } from '../installed/mirrors.ts'
import {
  useBuildPersistedMapSubscription,
  useGamePersistedMapSubscription,
  useRecordStores,
  useTrackPersistedMapSubscription,
  useVersionPersistedMapSubscription,
} from './persisted-maps.ts'

export interface LocalBuild {
  controlBinding: BuildBinding
  smartBuildControlBinding: SmartBuildControlBinding | null
  /** The tracks that use the build, and whether it is also installed on its own. */
  reference: { trackIds: string[]; individualBuild: boolean }
}

/** By control id. */
export type LocalBuilds = Readonly<Record<string, LocalBuild>>

type Users = Map<string, ControlReference[]>

/** During an update, the reference uses both the new and the previous build. */
function findUsers(references: Iterable<ControlReference>): Users {
  const users: Users = new Map()
  for (const reference of references) {
    for (const controlId of new Set([reference.controlId, reference.old.controlId])) {
      if (controlId) users.set(controlId, [...(users.get(controlId) ?? []), reference])
    }
  }
  return users
}

/** Null until the stores have loaded. If a build is installed twice, the later install counts. */
export function listLocalBuilds(mirrors: InstalledMirrors): LocalBuilds | null {
  const bindings = mirrors.controlBindingTracker.data
  const references = mirrors.controlReferenceTracker.data
  if (!bindings || !references) return null
  const users = findUsers(references.values())
  const byBuild = new Map<string, BuildBinding>()
  for (const binding of bindings.values()) {
    const { gameId, gameVersionId, buildId } = binding.criteria
    byBuild.set(JSON.stringify([gameId, gameVersionId, buildId]), binding)
  }
  const builds = [...byBuild.values()].map((controlBinding): [string, LocalBuild] => {
    const { controlId } = controlBinding
    const usages = (users.get(controlId) ?? []).map(({ referenceUsage }) => referenceUsage)
    return [
      controlId,
      {
        controlBinding,
        smartBuildControlBinding: mirrors.smartBuildControlBindingTracker.getById(controlId),
        reference: {
          trackIds: usages.flatMap((usage) => (usage.type === 'track' ? usage.trackId : [])),
          individualBuild: usages.some((usage) => usage.type === 'individual-build'),
        },
      },
    ]
  })
  return Object.fromEntries(builds)
}

/** Returns the same object until something in it changes. */
function useLocalBuilds(): LocalBuilds | null {
  const layer = useIdenticalBuildLayer()
  const [builds, setBuilds] = useState<LocalBuilds | null>(null)
  useEffect(() => {
    if (!layer) return
    const update = () => setBuilds((known) => replaceEqualDeep(known, listLocalBuilds(layer)))
    const { controlBindingTracker, controlReferenceTracker, smartBuildControlBindingTracker } = layer
    const mirrors = [controlBindingTracker, controlReferenceTracker, smartBuildControlBindingTracker]
    const stops = mirrors.map(({ events }) => events.subscribe('change', update))
    update()
    return () => stops.forEach((stop) => stop())
  }, [layer])
  return builds
}

/** Builds of other studios stay in the list, but are not requested, since this backend does not know them. */
export function makeQueries(map: LocalBuilds | null, namespace: string) {
  const known = Object.values(map ?? {}).filter(
    ({ controlBinding }) => (controlBinding.criteria.namespace ?? namespace) === namespace,
  )
  const criteria = known.map(({ controlBinding }) => controlBinding.criteria)
  return {
    builds: criteria.map(({ gameId, buildId }) => ({ gameId, buildId })),
    versions: criteria.map(({ gameId, gameVersionId }) => ({ gameId, gameVersionId })),
    games: [...new Set(criteria.map(({ gameId }) => gameId))],
    tracks: known.flatMap(({ controlBinding, reference }) =>
      reference.trackIds.map((trackId) => ({ gameId: controlBinding.criteria.gameId, trackId })),
    ),
  }
}

const ofGame = (builds: LocalBuilds, gameId: string): LocalBuilds =>
  Object.fromEntries(
    Object.entries(builds).filter(([, { controlBinding }]) => controlBinding.criteria.gameId === gameId),
  )

/** The installed builds of one game. Without `gameId`, of all games, which requests every build on this machine. */
export function useLocalBuildsInstallation({ gameId }: { gameId?: string } = {}) {
  const { namespace } = useMember()
  const stores = useRecordStores()
  const all = useLocalBuilds()
  const map = useMemo(() => (all && gameId ? ofGame(all, gameId) : all), [all, gameId])
  const queries = useMemo(() => makeQueries(map, namespace), [map, namespace])
  const versionMap = useVersionPersistedMapSubscription(stores?.versions ?? null, queries.versions)
  const gameMap = useGamePersistedMapSubscription(stores?.games ?? null, queries.games)
  const trackMap = useTrackPersistedMapSubscription(stores?.tracks ?? null, queries.tracks)
  // The builds come last: many share a version, and none can be shown without it.
  const buildMap = useBuildPersistedMapSubscription(stores?.builds ?? null, queries.builds)
  /** Reads all records again. */
  const refreshData = useCallback(async () => {
    await Promise.all([
      stores?.builds.fetch(queries.builds),
      stores?.versions.fetch(queries.versions),
      stores?.games.fetch(queries.games),
      stores?.tracks.fetch(queries.tracks),
    ])
  }, [stores, queries])
  return { map, buildMap, versionMap, gameMap, trackMap, refreshData }
}
