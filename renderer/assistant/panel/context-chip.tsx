import { useAIAssistantContext } from '../../foundation/state/state.ts'
import { CloseIcon } from '../../icons/app/app-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import styles from './panel.module.css'

/** The same symbols as those of mentions. */
const symbols: Partial<Record<string, string>> = { Channel: '#', Version: '$', Build: '$', Crash: '!' }

/** Shows what the assistant knows of the current page, with a button that removes it. */
export function ContextChip() {
  const { context, setContext } = useAIAssistantContext()
  if (!context) return null
  const { type, name } = context
  return (
    <div className={styles.context}>
      <p>
        <RichText
          i18nKey="aiPopup.composer.context"
          values={{ symbol: symbols[type] ?? '', contextType: type, contextName: name }}
          components={{ 2: <b />, '2.0': <i />, 4: <span /> }}
        />
      </p>
      <Button
        buttonVariant="text"
        buttonSize="small"
        title={t('common.close')}
        icon={<CloseIcon size={14} />}
        onClick={() => setContext(null)}
      />
    </div>
  )
}
