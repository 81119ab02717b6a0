import { useState } from 'react'
import type { KeyboardEvent } from 'react'

import { t } from '../../texts/texts.ts'
import { ExternalLink } from '../../widgets/screen/screen.ts'
import styles from './inspector.module.css'

const FRAME_SECONDS = 1 / 30

/** As in video editors: "," and "." go to the frame before and after. */
function stepByKey(event: KeyboardEvent<HTMLVideoElement>) {
  const step = { ',': -FRAME_SECONDS, '.': FRAME_SECONDS }[event.key]
  if (!step) return
  event.preventDefault()
  // The player keeps within the clip.
  event.currentTarget.currentTime += step
}

/** What the player saw. The game keeps the last seconds all the time, and sends them when it stutters. */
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
