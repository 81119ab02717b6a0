import type { ReactNode } from 'react'

import { useMember } from '../../foundation/state/state.ts'
import { LightBulbIcon } from '../../icons/app/app-icons.ts'
import { AiAppsIcon, BookIcon } from '../../icons/core/core-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { PressButton } from '../../widgets/screen/screen.ts'
import styles from './welcome.module.css'

/** Shown while the conversation is empty. */
export function AIWelcomeMessage({ onAsk }: { onAsk(question: string): void }) {
  const { displayName } = useMember().user
  return (
    <div className={styles.welcome}>
      <AiAppsIcon size={32} />
      <h2>
        <RichText
          i18nKey="aiPopup.welcomeMessage.header"
          values={{ displayName }}
          components={{ 1: <b /> }}
        />
      </h2>
      <div className={styles.suggestions}>
        <Suggestion
          icon={<LightBulbIcon size={16} />}
          title={t('aiPopup.suggestion.getSummary.title')}
          question={t('aiPopup.suggestion.getSummary.message')}
          onAsk={onAsk}
        />
        <Suggestion
          icon={<BookIcon size={16} />}
          title={t('aiPopup.suggestion.reqDocs.title')}
          question={t('aiPopup.suggestion.reqDocs.message')}
          onAsk={onAsk}
        />
      </div>
    </div>
  )
}

interface SuggestionProps {
  icon: ReactNode
  title: string
  question: string
  onAsk(question: string): void
}

const Suggestion = ({ icon, title, question, onAsk }: SuggestionProps) => (
  <PressButton className={styles.suggestion} onClick={() => onAsk(question)}>
    {icon}
    <b>{title}</b>
    <span>{question}</span>
  </PressButton>
)
