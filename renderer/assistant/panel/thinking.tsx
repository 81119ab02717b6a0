import { useEffect, useState } from 'react'

import { capitalizeFirstLetter } from '../../../shared/text/strings.ts'
import { t } from '../../texts/texts.ts'
import { Spinner } from '../../widgets/screen/screen.ts'
import styles from './thinking.module.css'

const ANALYZING_AFTER_MS = 3000
const PROCESSING_AFTER_MS = 6000

/** Shows that the assistant is busy. Without a `text` it shows messages that change with the waiting time. */
export function AIThinking({ text }: { text?: string }) {
  const waitingText = useWaitingText()
  return (
    <div role="status" className={styles.thinking}>
      <Spinner size="sm" className="muted" />
      <span>
        {capitalizeFirstLetter(text ?? waitingText)}
        <span className={styles.dots} aria-hidden />
      </span>
    </div>
  )
}

function useWaitingText(): string {
  const texts = [
    t('aiPopup.loading.thinking'),
    t('aiPopup.loading.analyzing'),
    t('aiPopup.loading.processing'),
  ]
  const [stage, setStage] = useState(0)
  useEffect(() => {
    const timers = [ANALYZING_AFTER_MS, PROCESSING_AFTER_MS].map((afterMs, before) =>
      setTimeout(() => setStage(before + 1), afterMs),
    )
    return () => timers.forEach(clearTimeout)
  }, [])
  return texts[stage]!
}
