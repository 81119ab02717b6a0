import { CopyIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { AlertV2, Button, useCopy } from '../../widgets/screen/screen.ts'
import { COPIED_MS } from './guide/command-copier.tsx'
import styles from './setup-game-wizard-result.module.css'

interface GameApiKeyBoxProps {
  apiKey: string
  label?: string
  warning?: string
  onCopied?: () => void
}

/** Shows the key, which cannot be shown again later. Don't put it into a title or button: the hub logs their texts. */
export function GameApiKeyBox({ apiKey, onCopied, ...texts }: GameApiKeyBoxProps) {
  const {
    label = t('onboarding.setupGameWizard.creatingGameConfiguration.coplyApiKey.copyPaste'),
    warning = t('onboarding.setupGameWizard.creatingGameConfiguration.apiKey.warning'),
  } = texts
  const { isCopied, copy } = useCopy(apiKey, { toldForMs: COPIED_MS, ...(onCopied && { onCopied }) })
  return (
    <div>
      <p className={styles.label}>{label}</p>
      <div className={styles.key}>
        <code>{apiKey}</code>
        <Button
          buttonSize="small"
          icon={<CopyIcon size={14} isUseDefaultColor={false} />}
          disabled={apiKey === ''}
          onClick={copy}
        >
          {isCopied ? t('common.copied') : t('common.copy')}
        </Button>
      </div>
      <AlertV2 type="warning" message={warning} />
    </div>
  )
}
