import { WarningOutlineIcon } from '../icons/app/app-icons.ts'
import { t } from '../texts/texts.ts'
import { CorelibTooltip } from '../widgets/screen/screen.ts'
import styles from './settings.module.css'

/** A warning that explains why the cache folder can't be changed now. */
export const SmartBuildRunning = () => (
  <CorelibTooltip
    id="updateLocalCacheDirectoryWarning"
    place="right"
    parentClassName={styles.warning}
    content={t('setting.localCacheDirectorySmartBuild.tooltipWarning')}
  >
    <span tabIndex={0} role="img" aria-label="Warning">
      <WarningOutlineIcon size={14} />
    </span>
  </CorelibTooltip>
)
