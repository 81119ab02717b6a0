import { useState } from 'react'
import type { KeyboardEvent } from 'react'

import { t } from '../../texts/texts.ts'
import { ExternalLink } from '../../widgets/screen/screen.ts'
import styles from './inspector.module.css'

const FRAME_SECONDS = 1 / 30

/** "," and "." go to the previous and the next frame, as in video editors. */
function stepByKey(event: KeyboardEvent<HTMLVideoElement>) {
  const step = { ',': -FRAME_SECONDS, '.': FRAME_SECONDS }[event.key]
  if (!step) return
  event.preventDefault()
  // The player itself limits the time to the length of the clip.
  event.currentTarget.currentTime += step
}

/** The video of a hitch. Games always keep the last seconds of video and upload them when a hitch occurs. */
export function Clip({ address }: { address: string }) {
  const [isMissing, setIsMissing] = useState(!address)
  if (isMissing) {
    return <p className={styles.picture}>{t('hitchReporter.inspector.videoUnavailable')}</p>
  }
  return (
    <>
      <video
        aria-label={t('hitchReporter.inspector.videoSection')}
        className={styles.picture}
        src={address}
        controls
        autoPlay
        onKeyDown={stepByKey}
        onError={() => setIsMissing(true)}
      />
      <ExternalLink isExternal to={address} className={styles.link}>
        {t('hitchReporter.inspector.download')}
      </ExternalLink>
    </>
  )
}
