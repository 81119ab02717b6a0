import clsx from 'clsx'
import { useMemo, useRef } from 'react'
import type { ReactNode } from 'react'

import type { GameKey } from '../../foundation/backend/backend.ts'
import { useAIAssistantUIState } from '../../foundation/hooks/hooks.ts'
import { keepFocusHere, useFocusInside } from '../../foundation/overlay/overlay.ts'
import { CloseIcon } from '../../icons/app/app-icons.ts'
import {
  AiAppsIcon,
  ExpandIcon,
  InfoCircleIcon,
  RestoreIcon,
  TrashCanIcon,
} from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Badge, BadgeSize, Button } from '../../widgets/screen/screen.ts'
import { FollowAnswerContext } from '../answer/follow-answer.ts'
import { Composer } from '../composer/composer.tsx'
import { MentionTooltip } from '../composer/mention-chip.tsx'
import type { Conversation, Vote } from '../conversation/conversation.ts'
import { ArtifactPreview } from '../preview/artifact-preview.tsx'
import { ContextChip } from './context-chip.tsx'
import styles from './panel.module.css'
import { Talk } from './talk.tsx'
import { usePreview } from './use-preview.ts'

interface AIPanelProps {
  game: GameKey
  conversation: Conversation
  onAsk(message: string): void
  onClear(): void
  onVote(id: string, vote: Vote): void
}

/** The assistant's panel, which floats below the top bar and over the page. */
export function AIPanel({ game, conversation, onAsk, onClear, onVote }: AIPanelProps) {
  const { uiState, updateUIState } = useAIAssistantUIState()
  const { isFullscreen } = uiState
  const { page, show, close } = usePreview(conversation)
  const panel = useRef<HTMLElement>(null)
  useFocusInside(panel)

  const followAnswer = useMemo(
    () => ({
      showPage(html: string) {
        updateUIState({ isFullscreen: true })
        show(html)
      },
      // The linked page opens behind the panel.
      leaveForRoute() {
        updateUIState({ isFullscreen: false })
        close()
      },
    }),
    [updateUIState, show, close],
  )
  const title = t('aiPopup.assistant.title')
  return (
    <aside
      ref={panel}
      aria-label={title}
      tabIndex={-1}
      className={clsx(styles.panel, isFullscreen && styles.isFull)}
    >
      <header className={styles.head}>
        <AiAppsIcon size={18} />
        <h2>{title}</h2>
        <Badge size={BadgeSize.xs}>{t('aiPanel.header.beta')}</Badge>
        <div className={styles.tools}>
          <Tool
            title={t('aipanel.clear')}
            icon={<TrashCanIcon size={16} />}
            onClick={() => {
              close()
              onClear()
            }}
          />
          <Tool
            title={isFullscreen ? t('aipanel.unmaximize') : t('aipanel.maximize')}
            icon={isFullscreen ? <RestoreIcon size={16} /> : <ExpandIcon size={16} />}
            onClick={() => {
              updateUIState({ isFullscreen: !isFullscreen })
              close()
            }}
          />
          <Tool
            title={t('common.close')}
            icon={<CloseIcon size={16} />}
            onClick={() => updateUIState({ isOpen: false })}
          />
        </div>
      </header>
      <div className={styles.body}>
        <div className={styles.column}>
          <FollowAnswerContext value={followAnswer}>
            <Talk {...conversation} namespace={game.namespace} onAsk={onAsk} onVote={onVote} />
          </FollowAnswerContext>
          <footer className={styles.foot} onFocus={keepFocusHere}>
            <ContextChip />
            <Composer game={game} isBusy={conversation.answer !== null} onSend={onAsk} />
            <p className={styles.note}>
              <InfoCircleIcon size={12} />
              {t('aiPopup.historyCleared.info')}
            </p>
          </footer>
        </div>
        {page && <ArtifactPreview title="Preview" {...page} onClose={close} />}
      </div>
      <MentionTooltip />
    </aside>
  )
}

const Tool = (props: { title: string; icon: ReactNode; onClick(): void }) => (
  <Button buttonVariant="text" buttonSize="small" {...props} />
)
