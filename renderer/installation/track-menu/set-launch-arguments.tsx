import { useState } from 'react'

import { ArgumentText, PresetChoice, usePresets } from '../../launch-options/launch-options.tsx'
import type { Preset } from '../../launch-options/launch-options.tsx'
import { RichText, t } from '../../texts/texts.ts'
import { ChoiceTile, ChoiceTiles, FormDialog, Input } from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { useTrackChangeEnding, useTrackEdit } from './track-change.ts'
import styles from './track-menu.module.css'

/** Sets the launch arguments with which every subscriber of the track starts the game. */
export function SetLaunchArgumentDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const { namespace, game } = installation.gameInfo
  const [isPredefined, setIsPredefined] = useState(false)
  const [text, setText] = useState(track.launch_argument)
  const [preset, setPreset] = useState<Preset | null>(null)
  const [isAsking, setIsAsking] = useState(false)
  const { presets, isLoading } = usePresets({ namespace, gameId: game.id })
  // The member's own presets are always offered, since they know where those work. Presets of the studio are only
  // offered for the track's platform.
  const offered = presets.filter(({ id, platformId }) => !id || platformId === track.platform_id)
  const chosen = isPredefined ? preset?.argument : text

  const choose = (isNowPredefined: boolean) => () => {
    setIsPredefined(isNowPredefined)
    setPreset(null)
  }

  return (
    <FormDialog
      title={t('AppComponent.setLaunchArgument.title')}
      action={t('common.save')}
      onAction={chosen === undefined ? undefined : () => setIsAsking(true)}
      onClose={onClose}
    >
      <ChoiceTiles isSingle columns={1} label={t('AppComponent.setLaunchArgument.title')}>
        <ChoiceTile hasMark isChosen={!isPredefined} onClick={choose(false)}>
          {t('AppComponent.setLaunchArgument.manualOption')}
        </ChoiceTile>
        <ChoiceTile
          hasMark
          isChosen={isPredefined}
          disabled={isLoading || presets.length === 0}
          onClick={choose(true)}
        >
          {t('AppComponent.setLaunchArgument.predifineOption')}
        </ChoiceTile>
      </ChoiceTiles>
      {isPredefined ? (
        <PresetChoice presets={offered} isLoading={isLoading} chosen={preset} onChoose={setPreset} />
      ) : (
        <Input
          inputProps={{
            autoFocus: true,
            className: styles.code,
            value: text,
            placeholder: t('AppComponent.setLaunchArgument.input.placeholder'),
            onChange: (event) => setText(event.target.value),
          }}
        />
      )}
      {isAsking && chosen !== undefined && (
        <Confirmation {...props} launchArguments={chosen} onDismiss={() => setIsAsking(false)} />
      )}
    </FormDialog>
  )
}

interface ConfirmationProps extends TrackDialogProps {
  launchArguments: string
  /** Goes back to the choice. A save that is already running continues. */
  onDismiss(): void
}

function Confirmation(props: ConfirmationProps) {
  const { track, launchArguments, onDismiss } = props
  const { save, isLoading } = useTrackEdit(props, { launch_argument: track.launch_argument })
  const ending = useTrackChangeEnding(props)
  return (
    <FormDialog
      isQuestion
      title={t('AppComponent.setLaunchArgument.confirmation.title')}
      action={t('common.yes')}
      dismissal={t('common.no')}
      onAction={() =>
        save(
          { launch_argument: launchArguments },
          ending(t('AppComponent.setLaunchArgument.toast.success', { trackName: track.name })),
        )
      }
      isBusy={isLoading}
      canLeaveWork
      onClose={onDismiss}
    >
      <p>
        <RichText
          i18nKey="AppComponent.setLaunchArgument.confirmation.detail"
          values={{ launchArgumentName: launchArguments }}
          components={{
            2: <b className={styles.breaksAnywhere} />,
            '2.1': <ArgumentText />,
            4: <br />,
            5: <br />,
          }}
        />
      </p>
    </FormDialog>
  )
}
