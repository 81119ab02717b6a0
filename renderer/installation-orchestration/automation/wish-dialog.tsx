/** The form for what the hub does automatically with a track's builds. */
import { hashKey } from '@tanstack/react-query'
import { useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { DevkitWish } from './devkit-wish.ts'
import type { WishPartProps } from './devkit-wish.ts'
import { atOnce, changeTime, makeWish, onceADay } from './edit-wish.ts'
import { useAutomationTrackPersistor } from './track-wishes.ts'
import {
  AutoUpdateDailyAtLabel,
  AutoUpdateOption,
  AutoUpdateSetTime,
  LaunchArgumentInput,
  LaunchArgumentOption,
  WishGroup,
} from './wish-parts.tsx'

/** Builds for these platforms never run on this machine. */
const ON_DEVKITS: ReadonlySet<string> = new Set(['xboxonegdk', 'xsx', 'ps4', 'ps5', 'nintendo-switch', 'ios'])

interface TrackWishDialogProps {
  trackId: string
  platformName: string
  onClose(): void
}

export function TrackWishDialog({ trackId, platformName, onClose }: TrackWishDialogProps) {
  const wishes = useAutomationTrackPersistor()
  const saved = wishes?.trackInstallationAutomationConfigsMap[trackId] ?? null
  const [wish, setWish] = useState(saved)
  const { isBusy, run } = useTask()
  const notify = useNotify()
  const isNew = hashKey([wish]) !== hashKey([saved])
  const lacksDevkit = wish?.autoDeploy === true && wish.devkitAddress === ''

  async function save() {
    const isKept = await (wish ? wishes?.editTrack(trackId, wish) : wishes?.removeTrack(trackId))
    if (isKept) notify.success('Auto Update Saved')
    else notify.warn('Oops, something went wrong')
    onClose()
  }

  const part = { wish, change: setWish }
  const isOnDevkit = ON_DEVKITS.has(platformName)
  return (
    <FormDialog
      title={t('AppComponent.configAutoWindow.label')}
      action={isOnDevkit ? t('ChannelGroup.BottomContent.saveChanges') : t('common.save')}
      onAction={isNew && !lacksDevkit ? () => run(save) : undefined}
      isBusy={isBusy}
      onClose={onClose}
    >
      <WishGroup
        label={
          isOnDevkit
            ? t('ConfigsAutoConsole.autoUpdate.label')
            : t('AppComponent.configAutoWindow.autoUpdatelabel')
        }
        checked={wish !== null}
        onChange={(isWanted) => setWish(isWanted ? makeWish(platformName) : null)}
      >
        <TimeWish {...part} />
      </WishGroup>
      {isOnDevkit ? (
        <DevkitWish {...part} platformName={platformName} saved={saved} />
      ) : (
        <PlayWish {...part} />
      )}
    </FormDialog>
  )
}

function TimeWish({ wish, change }: WishPartProps) {
  const time = wish?.timeDownload
  return (
    <>
      <AutoUpdateOption
        label={t('AppComponent.configAutoWindow.downloadNewBuildRightAway')}
        active={wish !== null}
        checked={wish !== null && !time}
        onClick={() => wish && change(atOnce(wish))}
      />
      <AutoUpdateOption
        label={<AutoUpdateDailyAtLabel />}
        active={wish !== null}
        checked={Boolean(time)}
        onClick={() => wish && change(onceADay(wish))}
        bottom={
          <AutoUpdateSetTime
            active={Boolean(time)}
            time={time ?? { timeHour: '00', timeMinute: '00', timePeriod: 'AM' }}
            onChange={(next) => wish && change(changeTime(wish, next))}
          />
        }
      />
    </>
  )
}

function PlayWish({ wish, change }: WishPartProps) {
  const isPlayed = wish?.autoPlay === true
  const argument = wish?.launchArgument ?? null
  const setArgument = (launchArgument: string | null) => wish && change({ ...wish, launchArgument })
  return (
    <WishGroup
      label={t('AppComponent.configAutoWindow.autoPlaylabel')}
      checked={isPlayed}
      disabled={!wish}
      onChange={(autoPlay) => wish && change({ ...wish, autoPlay, launchArgument: null })}
    >
      <LaunchArgumentOption
        label={t('AppComponent.configAutoWindow.useLaunchArgumentslabel')}
        active={isPlayed}
        checked={isPlayed && argument === null}
        onClick={() => setArgument(null)}
      />
      <LaunchArgumentOption
        label={t('AppComponent.configAutoWindow.customLaunchArgumentlabel')}
        active={isPlayed}
        checked={argument !== null}
        onClick={() => setArgument('')}
        bottom={
          <LaunchArgumentInput
            active={isPlayed && argument !== null}
            value={argument}
            onChangeText={setArgument}
          />
        }
      />
    </WishGroup>
  )
}
