/** What members want the hub to do by itself with the builds of a track. Each member of a machine has wishes of their own. */
import { useCallback, useEffect } from 'react'

import {
  boolean,
  both,
  literal,
  nothing,
  nullable,
  oneOf,
  optional,
  record,
  text,
  union,
} from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { provided } from '../../foundation/hooks/hooks.ts'
import { memberMap } from '../../page-shell/shared-state/member-map.ts'

/** Whole numbers as texts; the hour from 0 to 11. */
const DailyTimeCodec = record({
  timeHour: text,
  timeMinute: text,
  timePeriod: oneOf('AM', 'PM'),
  /** Minutes, drawn once, so that not every machine begins at the same moment. */
  delayTime: text,
})
export type DailyTime = TypeOf<typeof DailyTimeCodec>

const DeployWishCodec = union(
  record({ autoDeploy: literal(true), devkitAddress: text, devkitName: text }),
  record({ autoDeploy: literal(false), devkitAddress: nothing, devkitName: nothing }),
)

export const TrackAutomationCodec = both(
  record({
    platformName: text,
    autoDownload: boolean,
    /** Once a day. Without it a new build comes as soon as it is there. */
    timeDownload: optional(DailyTimeCodec),
    autoPlay: boolean,
    /** Null for the build's own. */
    launchArgument: nullable(text),
  }),
  DeployWishCodec,
  'TrackAutomation',
)
export type TrackAutomation = TypeOf<typeof TrackAutomationCodec>

const useWishes = memberMap('track-installation-automation', TrackAutomationCodec)

/** Tells the address of a devkit that has turned out to be another one: no build may go to it by itself. */
export const trackInstallationAutomationEvents = new BaseAppEvent<{ deviceDataChanged: string }>()

const tidy = (launchArgument: string | null) => (launchArgument ? launchArgument.trim() : null)

function useTrackWishes() {
  const { entries, change, remove } = useWishes()
  const editTrack = useCallback(
    (trackId: string, wish: TrackAutomation) =>
      change(trackId, () => ({ ...wish, launchArgument: tidy(wish.launchArgument) })),
    [change],
  )
  const removeTrack = useCallback((trackId: string) => remove((id) => id === trackId), [remove])
  const removeTrackByDevkitAddress = useCallback(
    (address: string) => remove((_id, wish) => wish?.autoDeploy === true && wish.devkitAddress === address),
    [remove],
  )
  useEffect(
    () => trackInstallationAutomationEvents.subscribe('deviceDataChanged', removeTrackByDevkitAddress),
    [removeTrackByDevkitAddress],
  )
  return {
    /** By track id. */
    trackInstallationAutomationConfigsMap: entries,
    editTrack,
    removeTrack,
    removeTrackByDevkitAddress,
  }
}

type TrackWishes = ReturnType<typeof useTrackWishes>

/** Changes give false when they could not be kept. */
export const [TrackInstallationAutomationPersistorProvider, useAutomationTrackPersistor] =
  provided<TrackWishes | null>(useTrackWishes, null)
