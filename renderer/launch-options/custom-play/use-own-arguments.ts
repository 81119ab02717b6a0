import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import {
  findOwnArguments,
  LaunchArgsOptions,
  removeTrackLocalLaunchArgumentV2,
  saveTrackLocalLaunchArgument,
} from '../own-arguments.ts'
import type { LaunchArgsOption } from '../own-arguments.ts'
import { combineArguments, joinLaunchParts } from './launch-text.ts'

export interface BuildWithArguments {
  /** Missing for a build without a track. */
  trackId?: string | undefined
  versionId: string
  /** The launch arguments of the track or of the smart build. */
  defaultTrackLaunchArgs?: string | undefined
  /** Fetches the arguments with which the build starts by default. */
  fetchDefaultLaunchArgsFn(
    apiAsyncParam: APIAsyncParam,
  ): Promise<Result<unknown, { defaultLaunchArguments?: string | undefined }>>
}

interface Own {
  /** The arguments with which the build starts by default. Empty until they are loaded. */
  ofBuild: string
  /** Null until the member has typed or chosen some, or until stored ones are loaded. */
  text: string | null
  /** How to combine them with those of the track or build. Null without a text. */
  option: LaunchArgsOption | null
  /** Whether they are stored for the next time. */
  isKept: boolean
}

export type OwnArgumentsState = ReturnType<typeof useOwnArguments>

export function useOwnArguments({ trackId, versionId, ...build }: BuildWithArguments) {
  const apiAsyncParam = useAPIAsyncParamContext()
  const [own, setOwn] = useState<Own>({ ofBuild: '', text: null, option: null, isKept: false })
  // Holds the newest value even if two changes happen before the next render.
  const newest = useRef(own)
  const loading = useRef<Promise<unknown>>(null)
  const id = trackId ?? versionId

  function update(changes: Partial<Own>) {
    newest.current = { ...newest.current, ...changes }
    setOwn(newest.current)
  }

  async function loadOfBuild() {
    const found = await build.fetchDefaultLaunchArgsFn(apiAsyncParam)
    if (!isLeft(found)) update({ ofBuild: found.right.defaultLaunchArguments ?? '' })
  }
  async function loadKept() {
    const kept = await findOwnArguments({ trackId, versionId })
    // Don't overwrite what the member has typed while this was loading.
    if (!kept || newest.current.text !== null) return
    update({ text: kept.launchArguments, option: kept.option, isKept: true })
  }
  const load = useEffectEvent(() => Promise.all([loadOfBuild(), loadKept()]))
  useEffect(() => {
    loading.current = load()
  }, [trackId, versionId])

  function change(changes: Partial<Own>) {
    update(changes)
    const { text, option, isKept } = newest.current
    if (!isKept || text === null) return
    if (option) void saveTrackLocalLaunchArgument({ trackIdOrVersionId: id, launchArguments: text, option })
    else void removeTrackLocalLaunchArgumentV2({ trackId: id })
  }

  function combine({ ofBuild, text, option }: Own) {
    const ofTrack = build.defaultTrackLaunchArgs || ofBuild
    const parts = text && option ? combineArguments(text, ofTrack, option) : null
    return {
      /** The arguments of the track, or of the build if the track has none. */
      ofTrack,
      /** Null if the member has no arguments of their own. */
      parts,
      /** The arguments to start the game with. */
      toLaunch: parts ? joinLaunchParts(parts) : (text ?? ofBuild),
      /** For dialogs that don't show arguments. Stored ones are then used alone. */
      toLaunchUnasked: text ?? ofBuild,
    }
  }
  return {
    ...own,
    ...combine(own),
    /** Resolves with the newest arguments, once those of the build and the stored ones are loaded. */
    async whenLoaded() {
      await loading.current
      return combine(newest.current)
    },
    write(text: string) {
      const option = newest.current.option ?? LaunchArgsOptions.replace
      change({ text, option: text === '' ? null : option })
    },
    setOption: (option: LaunchArgsOption) => change({ option }),
    setIsKept(isKept: boolean) {
      if (!isKept) void removeTrackLocalLaunchArgumentV2({ trackId: id })
      change({ isKept })
    },
  }
}
