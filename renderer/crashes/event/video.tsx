import { useState } from 'react'

import type { CrashEvent } from '../../../shared/api/crash-events/records.ts'
import { useFileContent } from '../../page-shell/data/replies/files.ts'
import { t } from '../../texts/texts.ts'
import { LoadingState } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'
import { UnshownFile } from './sent-file.tsx'
import { describeTabSource, useSource } from './tab-state.tsx'
import type { Source, TabState } from './tab-state.tsx'

/** Released builds don't record videos. */
export function describeVideo(crash: CrashEvent, video: Source<boolean>): TabState {
  if (crash.is_live) {
    return {
      phase: 'lacking',
      reason: t('eventPage.tab.crashVideoUnavailable'),
    }
  }
  return describeTabSource(video, t('data.label.crashVideo'), () => ({
    phase: 'ready',
    content: <CrashVideo crash={crash} />,
  }))
}

/** The last seconds before the crash. The pressed keys are shown as subtitles. */
function CrashVideo({ crash }: { crash: CrashEvent }) {
  const [unplayableUrl, setUnplayableUrl] = useState<string>()
  const keystrokes = useSource(useFileContent(), { fileUrl: crash.keystroke_url })
  const label = t('data.label.crashVideo')
  if (unplayableUrl === crash.video_url) {
    return <UnshownFile fileUrl={crash.video_url} label={label} reason={`${label} cannot be played here`} />
  }
  // Subtitles can't be added after the player has started, so wait for them.
  if (keystrokes.data === null && !keystrokes.error) return <LoadingState />
  return (
    <video
      aria-label={label}
      controls
      crossOrigin="anonymous"
      src={crash.video_url}
      className={styles.video}
      onError={() => setUnplayableUrl(crash.video_url)}
    >
      {keystrokes.data && (
        <track default kind="subtitles" label="English" srcLang="en" src={crash.keystroke_url} />
      )}
    </video>
  )
}
