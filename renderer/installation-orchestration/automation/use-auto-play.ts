import { useEffect, useEffectEvent } from 'react'
import { useMatch } from 'react-router'

import { left, rightOrNull } from '../../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { useIdenticalBuildLayer } from '../identical-build-layer.ts'
import { fetchDefaultArguments } from '../running/default-arguments.ts'
import { autoDeployPlayEvents } from './after-update.ts'
import type { UpdatedBuild } from './after-update.ts'
import { playUpdated } from './auto-play.ts'
import { useAutomationTrackPersistor } from './track-wishes.ts'

/**
 * Only works while a page of the game's channels is open, since a game that starts anywhere else would be a surprise.
 */
export function AutoPlay(): null {
  const isChannelShown = useMatch(`${gamePath.channels}/*`) !== null
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const wishes = useAutomationTrackPersistor()?.trackInstallationAutomationConfigsMap
  const actionApis = useIdenticalBuildLayer()?.actionApis
  const host = useAppVars().processInfo
  const { warn } = useNotify()

  const play = useEffectEvent((updated: UpdatedBuild) =>
    playUpdated(updated, wishes?.[updated.track.id], {
      host,
      fetchDefaultArguments: async () => {
        const caller = { apiAsyncParam, namespace: updated.gameInfo.namespace }
        return rightOrNull(await fetchDefaultArguments(updated, caller)) ?? ''
      },
      play: async (launchArgument) =>
        actionApis?.doExecute({ binding: updated.binding, launchArgument }) ?? left(null),
      warn,
    }),
  )
  useEffect(() => {
    if (!isChannelShown) return
    return autoDeployPlayEvents.subscribe('installation', (updated) =>
      play(updated).catch(reportTo('[autoPlay] / play')),
    )
  }, [isChannelShown])
  return null
}
