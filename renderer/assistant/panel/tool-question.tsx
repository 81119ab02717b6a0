import { useRef } from 'react'

import type { ToolQuestion as Question } from '../../../shared/assistant/channels.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useFocusReturn } from '../../foundation/overlay/overlay.ts'
import { AIRendererIPC } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { Button, ReadText } from '../../widgets/screen/screen.ts'
import styles from './tool-question.module.css'

/**
 * Asks whether the assistant may use a tool. The question disappears when the main process reports that it is
 * answered.
 */
export function ToolQuestionCard({ id, server, tool, input }: Question) {
  const box = useRef<HTMLDivElement>(null)
  useFocusReturn(true, box)
  const answer = (isAllowed: boolean) =>
    AIRendererIPC.common
      .answerToolQuestion({ id, isAllowed })
      .catch(reportTo('[assistant] / answerToolQuestion'))
  return (
    <div ref={box} role="group" aria-label="Question from the assistant" className={styles.question}>
      <p>
        May the assistant use <b>{tool}</b> of your server <b>{server}</b>? This tool may change something
        there.
      </p>
      {input !== '{}' && (
        <ReadText isCode label="Input for the tool">
          {input}
        </ReadText>
      )}
      <p className={styles.note}>Your answer applies until the chat is cleared.</p>
      <div className={styles.buttons}>
        <Button onClick={() => answer(true)}>{t('common.yes')}</Button>
        <Button buttonVariant="secondary" onClick={() => answer(false)}>
          {t('common.no')}
        </Button>
      </div>
    </div>
  )
}
