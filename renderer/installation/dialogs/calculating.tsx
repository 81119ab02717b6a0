import { t } from '../../texts/texts.ts'
import { ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './dialogs.module.css'

/** As high as the result, so that the dialog does not jump. */
export const GameInstallationCalculating = () => (
  <div className={styles.calculating}>
    <ThreeDotsLoading />
    {t('AppComponent.gameInstallation.installationModal.calculatingInstall')}
  </div>
)
