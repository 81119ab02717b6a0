import { useEffect, useEffectEvent, useState } from 'react'
import { useMatch } from 'react-router'

import { rightOrNull } from '../../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { UNTIL_CLOSED_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import {
  autoDeployPlayEvents,
  useAutomationTrackPersistor,
} from '../../installation-orchestration/automation/automation.ts'
import type { TrackAutomation, UpdatedBuild } from '../../installation-orchestration/automation/automation.ts'
import {
  fetchDefaultArguments,
  folderOf,
} from '../../installation-orchestration/installation-orchestration.ts'
import { t } from '../../texts/texts.ts'
import { receiversOf } from './receivers.ts'
import type { Receivers } from './receivers.ts'

interface Arrival {
  updated: UpdatedBuild
  wish: TrackAutomation & { autoDeploy: true }
}

/** Returns the member's choice of a devkit for the track's builds, or null if there is none. */
function findWish(
  { track, target }: UpdatedBuild,
  wishes: Record<string, TrackAutomation> = {},
): Arrival['wish'] | null {
  const wish = wishes[track.id]
  return wish?.autoDeploy && wish.devkitAddress !== '' && wish.platformName === target.platform ? wish : null
}

/** Deploys builds that were updated automatically, while the member is on a channel page of the game. */
export function AutoDeploy() {
  const isChannelShown = useMatch(`${gamePath.channels}/*`) !== null
  const wishes = useAutomationTrackPersistor()?.trackInstallationAutomationConfigsMap
  const [arrivals, setArrivals] = useState<readonly Arrival[]>([])
  const receive = useEffectEvent((updated: UpdatedBuild) => {
    const wish = findWish(updated, wishes)
    if (wish) setArrivals((others) => [...others, { updated, wish }])
  })
  useEffect(
    () => (isChannelShown ? autoDeployPlayEvents.subscribe('installation', (it) => receive(it)) : undefined),
    [isChannelShown],
  )
  return arrivals.map((arrival) => (
    <Bringing
      // Two tracks may have the same build, each for another devkit.
      key={`${arrival.updated.track.id} ${arrival.updated.binding.controlId}`}
      {...arrival}
      useReceivers={receiversOf[arrival.wish.platformName]!}
      onEnd={() => setArrivals((others) => others.filter((other) => other !== arrival))}
    />
  ))
}

interface BringingProps extends Arrival {
  /** A hook, so it must not change between renders. */
  useReceivers(): Receivers
  onEnd(): void
}

/** Renders nothing. It stays mounted until the build is in the queue, even if the member leaves the channel. */
function Bringing({ updated, wish, useReceivers, onEnd }: BringingProps): null {
  const { phase, bring } = useReceivers()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { warn } = useNotify()
  const { run } = useTask()
  const { label, track, gameInfo, binding } = updated

  async function findLaunchArgument(): Promise<string> {
    const caller = { apiAsyncParam, namespace: gameInfo.namespace }
    const found =
      wish.launchArgument ??
      (track.launch_argument || rightOrNull(await fetchDefaultArguments(updated, caller)))
    if (!found) warn(t('autoPlayMac.toast.cannotGetLaunchArguments'))
    return found ?? ''
  }
  async function send(): Promise<void> {
    const { devkitAddress: address, devkitName: name } = wish
    try {
      if (phase === 'missing') throw new Error('The tools are missing')
      await bring({
        to: { address, name },
        folder: await folderOf(binding.controlId),
        gameName: gameInfo.game.name,
        label,
        trackId: track.id,
        isPlayed: wish.autoPlay,
        findLaunchArgument,
      })
    } catch (failure) {
      reportTo('[devkits] / auto deploy')(failure)
      warn(`The new build of ${track.name} could not be sent to ${name || address}`, UNTIL_CLOSED_MS)
    }
    onEnd()
  }
  const start = useEffectEvent(() => run(send))
  useEffect(() => {
    if (phase !== 'asking') start()
  }, [phase])
  return null
}
