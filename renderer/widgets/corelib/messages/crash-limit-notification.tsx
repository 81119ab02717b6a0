/*
 * Renders a status line about the crash limit, with a button that opens the help page in a new tab
 * if the build settings contain a link to it.
 */
import { buildSettings } from '../../../../shared/build-settings.ts'
import { WarningCircleIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'
import styles from './crash-limit-notification.module.css'

/**
 * Read once, when the module loads.
 */
const { crashLimitHelp } = buildSettings.links

export const CrashLimitNotification = () => (
  <div className={styles.notification} role="status">
    <WarningCircleIcon size={18} className={styles.icon} />
    {t('crashLimitNotification.description')}
    {crashLimitHelp && (
      <Button buttonVariant="secondary" buttonSize="small" href={crashLimitHelp} target="_blank">
        {t('crashLimitNotification.button.learnMore')}
      </Button>
    )}
  </div>
)
