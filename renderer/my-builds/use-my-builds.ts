import { focusManager } from '@tanstack/react-query'
import { useCallback, useEffect, useMemo, useState } from 'react'

import { BUILD_NOT_FOUND } from '../../shared/api/builds/records.ts'
import type { BuildComplete } from '../../shared/api/builds/records.ts'
import type { GameVersion } from '../../shared/api/versions/records.ts'
import { repeat, systemClock } from '../../shared/core/clock.ts'
import { isLeft, rightOrNull } from '../../shared/core/result.ts'
import { extractServiceErrorCode } from '../../shared/request/backend-error.ts'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { CacheEmpty, useEqual, useTransformableCache } from '../foundation/hooks/hooks.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { useMember } from '../foundation/state/state.ts'
import { describeFromHere } from '../installation/installation.ts'
import {
  useCardAPISubscription,
  useInstalledBuilds,
} from '../installation-orchestration/installation-orchestration.ts'
import type { InstalledBuilds } from '../installation-orchestration/installation-orchestration.ts'
import {
  useLocalBuildsInstallation,
  useManifestMapOfBuildsSystem,
  useRecordStores,
  useSBManifestMapOfBuildsSystem,
} from '../installation-orchestration/cache/cache.ts'
import type { LocalBuilds } from '../installation-orchestration/cache/cache.ts'
import type { Reply } from '../page-shell/data/calls/in-bulk.ts'
import { isOutOfReach } from '../page-shell/data/calls/studio-reach.ts'
import { arrangeBuilds } from './arrange-builds.ts'
import type { MyBuildsFilters } from './arrange-builds.ts'
import { makeMyBuild } from './my-build.ts'
import type { BuildFacts, Host, MyBuild } from './my-build.ts'

type Control = BuildFacts['control']

const isSmart = ({ binding }: Control) => binding.criteria.base.type === 'smartbuild'
const buildIdOf = ({ binding }: Control) => binding.criteria.buildId

/** Returns a new list only when a build was added. A removed build is no reason to request the others again. */
const useGrowing = (buildIds: readonly string[]): readonly string[] =>
  useTransformableCache(buildIds, (before: readonly string[] | typeof CacheEmpty, next) => {
    if (before === CacheEmpty) return next
    const known = new Set(before)
    return next.every((id) => known.has(id)) ? before : next
  })

type FromManifest = Pick<BuildFacts, 'sizeBytes' | 'launch'>

function useManifests(gameId: string, controls: readonly Control[]) {
  const { data: plain, fetch: fetchPlain } = useManifestMapOfBuildsSystem({ gameId })
  const { data: smart, fetch: fetchSmart } = useSBManifestMapOfBuildsSystem({ gameId })
  const smartIds = useGrowing(controls.filter(isSmart).map(buildIdOf))
  const plainIds = useGrowing(controls.filter((control) => !isSmart(control)).map(buildIdOf))
  const readPlain = useCallback(() => {
    if (plainIds.length > 0) void fetchPlain(plainIds)
  }, [fetchPlain, plainIds])
  const readSmart = useCallback(() => {
    if (smartIds.length > 0) void fetchSmart(smartIds)
  }, [fetchSmart, smartIds])
  useEffect(readPlain, [readPlain])
  useEffect(readSmart, [readSmart])
  /** By build id. */
  const manifests = useMemo(() => {
    const found = new Map<string, FromManifest>()
    for (const [id, { basic }] of (plain && rightOrNull(plain)) ?? []) {
      if (basic) found.set(id, { sizeBytes: basic.appSize })
    }
    for (const [id, { size, default_launch_process: launch }] of (smart && rightOrNull(smart)) ?? []) {
      found.set(id, { sizeBytes: size, launch })
    }
    return found
  }, [plain, smart])
  return {
    manifests,
    readAgain(): void {
      readPlain()
      readSmart()
    },
  }
}

/** Up to this time an empty page is better than rows that appear one by one. */
const PATIENCE_MS = 1500

function useIsLate(): boolean {
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    return systemClock.after(PATIENCE_MS, () => setIsLate(true))
  }, [])
  return isLate
}

/** By control id. */
type Facts = Readonly<Record<string, BuildFacts>>
type MyBuilds = Readonly<Record<string, MyBuild>>

/** What the backend and the installers have answered about one build so far. */
interface Told {
  control: Control
  /** The installers have answered. */
  isHeld: boolean
  build: Reply<BuildComplete> | null
  version: Reply<GameVersion> | null
}

const errorOf = (reply: Reply<unknown> | null) => (reply && isLeft(reply) ? reply.left : null)

const isWhole = ({ isHeld, build, version }: Told) => isHeld && build !== null && version !== null

const AGAIN_MS = 60_000

/**
 * Requests the details of missing builds again every minute. Otherwise these builds would stay hidden, without any
 * message, while the page is open.
 */
function useRetryOfMissing(told: readonly Told[]): void {
  const stores = useRecordStores()
  const missing = useEqual(
    told
      .filter(({ build, version }) => [build, version].some((reply) => reply && isOutOfReach(reply)))
      .map(({ control }) => control.binding.criteria),
  )
  useEffect(() => {
    if (!stores || missing.length === 0) return
    return repeat(systemClock, AGAIN_MS, async () => {
      if (!focusManager.isFocused()) return
      await Promise.all([stores.builds.fetch(missing), stores.versions.fetch(missing)])
    })
  }, [stores, missing])
}

const isDeleted = (build: Told['build']) =>
  build !== null && isLeft(build) && extractServiceErrorCode(build.left) === BUILD_NOT_FOUND

function describe({ control, build, version }: Told): Omit<BuildFacts, 'control' | 'sizeBytes'> | null {
  // List a deleted build too: it still takes up disk space, and no other page shows it.
  if (isDeleted(build)) {
    const known = describeFromHere(control.binding)
    const build_name = control.smartBuildBinding?.buildName ?? ''
    return { build: { ...known.build, build_name }, version: known.version, isDeleted: true }
  }
  if (!build || !version || isLeft(build) || isLeft(version)) return null
  return { build: build.right, version: version.right }
}

/** Skips builds without a description. */
function joinFacts(told: readonly Told[], manifests: ReadonlyMap<string, FromManifest>): Facts {
  const facts: Record<string, BuildFacts> = {}
  for (const one of told.filter(isWhole)) {
    const { control } = one
    const described = describe(one)
    if (!described) continue
    const manifest = manifests.get(described.build.id) ?? { sizeBytes: undefined }
    facts[control.binding.controlId] = { control, ...described, ...manifest }
  }
  return facts
}

function joinBuilds(facts: Facts, installed: InstalledBuilds, host: Host): MyBuilds {
  const builds: Record<string, MyBuild> = {}
  for (const [controlId, one] of Object.entries(facts)) {
    const held = installed[controlId]
    if (held) builds[controlId] = makeMyBuild(one, held, host)
  }
  return builds
}

function useControls(gameId: string, map: LocalBuilds | null) {
  const { namespace } = useMember()
  const ofStudio = Object.values(map ?? {})
    .map(({ controlBinding }) => controlBinding.criteria)
    .filter((criteria) => (criteria.namespace ?? namespace) === namespace)
  const tokens = useCardAPISubscription(
    map && { query: 'byInstalledBuild', gameId, buildIds: ofStudio.map(({ buildId }) => buildId) },
  )
  const controls = useMemo(
    () => [...(tokens?.values() ?? [])].flatMap(({ control }) => control ?? []),
    [tokens],
  )
  return { tokens, controls }
}

/**
 * The installed builds of a game. Null until all of them are loaded, so that the rows appear together. If the backend
 * is slow, the loaded ones appear after a short wait.
 */
export function useMyBuilds(gameId: string) {
  const host = useAppVars().processInfo
  const { map, buildMap, versionMap, refreshData } = useLocalBuildsInstallation({ gameId })
  const { tokens, controls } = useControls(gameId, map)
  const installed = useInstalledBuilds(tokens)
  const { manifests, readAgain } = useManifests(gameId, controls)

  const told = controls.map((control): Told => {
    const { controlId, criteria } = control.binding
    const { buildId, gameVersionId } = criteria
    return {
      control,
      isHeld: controlId in installed,
      build: buildMap?.get({ gameId, buildId }) ?? null,
      version: versionMap?.get({ gameId, gameVersionId }) ?? null,
    }
  })
  useRetryOfMissing(told)
  const isComplete = tokens !== null && told.every(isWhole)
  const known = useEqual(joinFacts(told, manifests))
  const isLate = useIsLate()
  const facts = isComplete || (isLate && Object.keys(known).length > 0) ? known : null
  return {
    /** Known first, before any details have loaded. */
    buildIds: tokens && controls.map(buildIdOf),
    facts,
    isComplete,
    builds: useEqual(facts && joinBuilds(facts, installed, host)),
    /** The error of the first build whose details could not be loaded. */
    error: told.map(({ build, version }) => errorOf(build) ?? errorOf(version)).find(Boolean) ?? null,
    refresh(): void {
      readAgain()
      refreshData().catch(reportTo('[myBuilds] / refresh'))
    },
  }
}

/**
 * The builds that match the filters, sorted. The order ignores later changes of a build's state, so that no row moves
 * away from under the pointer.
 */
export function useArranged(
  facts: Facts | null,
  builds: MyBuilds | null,
  filters: MyBuildsFilters,
): readonly MyBuild[] {
  const [arranged, setArranged] = useState({ facts, filters, order: [] as string[] })
  let { order } = arranged
  if (arranged.facts !== facts || arranged.filters !== filters) {
    order = arrangeBuilds(Object.values(builds ?? {}), filters).map(
      ({ control }) => control.binding.controlId,
    )
    setArranged({ facts, filters, order })
  }
  return order.flatMap((controlId) => builds?.[controlId] ?? [])
}
