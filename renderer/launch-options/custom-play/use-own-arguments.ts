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
import { combineArguments, textOf } from './launch-text.ts'

export interface BuildToPlay {
  /** Missing for a build outside of any track. */
  trackId?: string | undefined
  versionId: string
  /** The track's launch arguments, or those of a smart build. */
  defaultTrackLaunchArgs?: string | undefined
  /** Those with which the build starts by itself. */
  fetchDefaultLaunchArgsFn(
    apiAsyncParam: APIAsyncParam,
  ): Promise<Result<unknown, { defaultLaunchArguments?: string | undefined }>>
}

interface Own {
  /** Null until the member has written, chosen or kept some. */
  text: string | null
  /** How they go together with those of the track or build. None without a text. */
  option: LaunchArgsOption | null
  /** They are there again when the dialog opens the next time. */
  isKept: boolean
}

export type OwnArgumentsState = ReturnType<typeof useOwnArguments>

export function useOwnArguments({ trackId, versionId, ...build }: BuildToPlay) {
  const apiAsyncParam = useAPIAsyncParamContext()
  const [ofBuild, setOfBuild] = useState('')
  const [own, setOwn] = useState<Own>({ text: null, option: null, isKept: false })
  // Two changes may come before the first one is drawn.
  const newest = useRef(own)
  const id = trackId ?? versionId

  const readDefaults = useEffectEvent(() => build.fetchDefaultLaunchArgsFn(apiAsyncParam))
  useEffect(() => {
    void readDefaults().then((found) => {
      if (!isLeft(found)) setOfBuild(found.right.defaultLaunchArguments ?? '')
    })
  }, [id])
  useEffect(() => {
    void findOwnArguments({ trackId, versionId }).then((kept) => {
      // What the member has typed meanwhile stays.
      if (!kept || newest.current.text !== null) return
      newest.current = { text: kept.launchArguments, option: kept.option, isKept: true }
      setOwn(newest.current)
    })
  }, [trackId, versionId])

  function change(changes: Partial<Own>) {
    newest.current = { ...newest.current, ...changes }
    setOwn(newest.current)
    const { text, option, isKept } = newest.current
    if (!isKept || text === null) return
    if (option) void saveTrackLocalLaunchArgument({ trackIdOrVersionId: id, launchArguments: text, option })
    else void removeTrackLocalLaunchArgumentV2({ trackId: id })
  }

  const ofTrack = build.defaultTrackLaunchArgs || ofBuild
  const parts = own.text && own.option ? combineArguments(own.text, ofTrack, own.option) : null
  return {
    ...own,
    /** Those of the track, or else of the build. */
    ofTrack,
    /** Null while the member has none of their own. */
    parts,
    /** With which the game starts. */
    toLaunch: parts ? textOf(parts) : (own.text ?? ofBuild),
    /** For a start that is not about arguments: those that are kept count alone. */
    toLaunchUnasked: own.text ?? ofBuild,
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
