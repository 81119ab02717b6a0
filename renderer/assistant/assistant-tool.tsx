import clsx from 'clsx'
import { memo, useEffect, useRef, useState } from 'react'

import { useAIAssistantUIState } from '../foundation/hooks/hooks.ts'
import { useAIAssistantContext } from '../foundation/state/state.ts'
import { AiAppsIcon } from '../icons/core/core-icons.ts'
import type { OpenGame } from '../page-shell/frame/places.ts'
import { BarTool } from '../page-shell/frame/top-bar.tsx'
import { t } from '../texts/texts.ts'
import { Button, TextArea } from '../widgets/screen/screen.ts'
import { Answer } from './answer/answer.tsx'
import { ShowPreviewContext } from './answer/code-block.tsx'
import styles from './assistant.module.css'
import type { Conversation, Said } from './conversation.ts'
import { HtmlFrame } from './preview/html-frame.tsx'
import { useConversation } from './use-conversation.ts'

/** The button in the top bar, and the panel that it opens. */
export function AssistantTool({ gameId }: OpenGame) {
  const { uiState, updateUIState } = useAIAssistantUIState()
  const { context } = useAIAssistantContext()
  const { conversation, send, clear } = useConversation({ gameId, context })
  const title = t('aiPopup.assistant.title')
  return (
    <>
      <BarTool
        title={title}
        icon={<AiAppsIcon size={16} />}
        isPressed={uiState.isOpen}
        onClick={() => updateUIState({ isOpen: !uiState.isOpen })}
      >
        {title}
      </BarTool>
      {uiState.isOpen && <Panel conversation={conversation} onSend={send} onClear={() => void clear()} />}
    </>
  )
}

interface PanelProps {
  conversation: Conversation
  onSend(message: string): void
  onClear(): void
}

function Panel({ conversation, onSend, onClear }: PanelProps) {
  const [preview, setPreview] = useState<string | null>(null)
  const { answer, said } = conversation
  return (
    <section className={clsx(styles.panel, preview !== null && styles.isWide)}>
      <header className={styles.head}>
        <b>{t('aiPopup.assistant.title')}</b>
        <Button buttonVariant="text" onClick={onClear}>
          {t('aipanel.clear')}
        </Button>
      </header>
      <div className={styles.body}>
        <ShowPreviewContext value={setPreview}>
          <Talk said={said} answer={answer} />
        </ShowPreviewContext>
        {preview !== null && <HtmlFrame key={preview} html={preview} />}
      </div>
      <Composer isBusy={answer !== null} onSend={onSend} />
    </section>
  )
}

interface LineProps {
  role: Said['role']
  content: string
  isGrowing: boolean
}

const Line = memo(function Line({ role, content, isGrowing }: LineProps) {
  return role === 'user' ? (
    <p className={styles.question}>{content}</p>
  ) : (
    <Answer text={content} isGrowing={isGrowing} />
  )
})

function Talk({ said, answer }: Conversation) {
  const end = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Browsers give a promise for it, which is no clean-up.
    end.current?.scrollIntoView({ block: 'end' })
  }, [said, answer])
  // The answer keeps its place when it is finished, so that nothing of it is drawn again.
  const lines = answer ? [...said, { role: 'assistant' as const, content: answer.text }] : said
  return (
    <div className={styles.talk}>
      {lines.map(({ role, content }, at) => (
        // Lines never change places.
        // oxlint-disable-next-line react/no-array-index-key
        <Line key={at} role={role} content={content} isGrowing={at === said.length} />
      ))}
      {answer?.tools.map(({ id, name }) => (
        <p key={id}>{`${name.replaceAll('_', ' ')} ...`}</p>
      ))}
      <div ref={end} />
    </div>
  )
}

function Composer({ isBusy, onSend }: { isBusy: boolean; onSend(message: string): void }) {
  const [text, setText] = useState('')
  const invitation = t('aiPopup.composer.placeholder')
  const canSend = !isBusy && text.trim() !== ''
  function submit(): void {
    if (!canSend) return
    onSend(text)
    setText('')
  }
  return (
    <footer className={styles.foot}>
      <TextArea
        className={styles.field}
        placeholder={invitation}
        aria-label={invitation}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <Button title="Send" disabled={!canSend} onClick={submit}>
        Send
      </Button>
    </footer>
  )
}
