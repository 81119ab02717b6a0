import { useState } from 'react'

import { t } from '../../texts/texts.ts'
import { FormDialog, Property, PropertyList, TextArea } from '../../widgets/screen/screen.ts'
import { GameInstallationPlatformInfo } from '../card/line.tsx'
import { buildLabel } from '../face/describe-card.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { findShown } from '../card-builds.ts'
import { useTrackChangeEnding, useTrackEdit } from './track-change.ts'
import styles from './track-menu.module.css'
import { usePlatformOf } from './use-platform-of.ts'

/** Edits the scripts that run before and after the game in a playtest. */
export function PrePostScriptDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const { pre_script, post_script } = track
  const [preScript, setPreScript] = useState(pre_script)
  const [postScript, setPostScript] = useState(post_script)
  const { save, isLoading } = useTrackEdit(props, { pre_script, post_script })
  const ending = useTrackChangeEnding(props)
  const platform = usePlatformOf(track)
  const shown = findShown(installation)

  return (
    <FormDialog
      title={t('AppComponent.prePostScript.title')}
      action={t('common.save')}
      onAction={() =>
        save(
          { pre_script: preScript, post_script: postScript },
          ending(t('AppComponent.prePostScript.toast.success')),
        )
      }
      isBusy={isLoading}
      onClose={onClose}
    >
      <PropertyList>
        <Property name={t('AppComponent.prePostScript.info.trackName')}>{track.name}</Property>
        <Property name={t('AppComponent.prePostScript.info.version')}>
          {shown?.version.version_string}
        </Property>
        <Property name={t('AppComponent.prePostScript.info.build')}>
          {shown && buildLabel(shown.build)}
        </Property>
        <Property name={t('AppComponent.prePostScript.info.platform')}>
          {platform && <GameInstallationPlatformInfo {...platform} />}
        </Property>
      </PropertyList>
      <TextArea
        autoFocus
        textAreaLabel={t('AppComponent.prePostScript.input.preScript')}
        placeholder={t('AppComponent.prePostScript.input.preScript.placeholder')}
        rows={4}
        className={styles.code}
        value={preScript}
        onChange={(event) => setPreScript(event.target.value)}
      />
      <TextArea
        textAreaLabel={t('AppComponent.prePostScript.input.postScript')}
        placeholder={t('AppComponent.prePostScript.input.postScript.placeholder')}
        rows={4}
        className={styles.code}
        value={postScript}
        onChange={(event) => setPostScript(event.target.value)}
      />
    </FormDialog>
  )
}
