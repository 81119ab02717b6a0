/**
 * The members' settings for what the hub does automatically with a track's builds. Each member of a machine has their
 * own.
 */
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

/** Integers as text. The hour is from 0 to 11. */
const DailyTimeCodec = record({
  timeHour: text,
  timeMinute: text,
  timePeriod: oneOf('AM', 'PM'),
  /** A random delay in minutes, so that the machines of a studio do not all start at the same moment. */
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
    /** Updates once a day at this time. Without it, a new build is installed at once. */
    timeDownload: optional(DailyTimeCodec),
    autoPlay: boolean,
    /** Null to use the build's own launch arguments. */
    launchArgument: nullable(text),
  }),
  DeployWishCodec,
  'TrackAutomation',
)
export type TrackAutomation = TypeOf<typeof TrackAutomationCodec>

const useWishes = memberMap('track-installation-automation', TrackAutomationCodec)

/**
 * Emitted with the address of a devkit that turns out to be a different device. Builds must no longer go there
 * automatically.
 */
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

/** The functions that change settings resolve to false if the change could not be stored. */
export const [TrackInstallationAutomationPersistorProvider, useAutomationTrackPersistor] =
  provided<TrackWishes | null>(useTrackWishes, null)
