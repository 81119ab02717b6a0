import { CopyIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { AlertV2, Button, useCopy } from '../../widgets/screen/screen.ts'
import { COPIED_MS } from './guide/command-copier.tsx'
import styles from './setup-game-wizard-result.module.css'

/** The only time that anybody sees the key. It stands in no title and no button: the hub logs the words of those. */
export function GameApiKeyBox({ apiKey }: { apiKey: string }) {
  const { isCopied, copy } = useCopy(apiKey, { toldForMs: COPIED_MS })
  return (
    <div>
      <p className={styles.label}>
        {t('onboarding.setupGameWizard.creatingGameConfiguration.coplyApiKey.copyPaste')}
      </p>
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
      <AlertV2
        type="warning"
        message={t('onboarding.setupGameWizard.creatingGameConfiguration.apiKey.warning')}
      />
    </div>
  )
}
