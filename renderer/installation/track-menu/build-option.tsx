import { InfoCircleIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import styles from './track-menu.module.css'

interface BuildOptionLabelProps {
  label: string
  isEmptyBuild: boolean
}

/** A build that might become the head of a track. */
export const BuildOptionLabel = ({ label, isEmptyBuild }: BuildOptionLabelProps) =>
  isEmptyBuild ? (
    <span className={styles.bad} title={t('AppComponent.updateHeadTrack.tooltip.emptyBuild')}>
      {label} <InfoCircleIcon size={14} />
    </span>
  ) : (
    label
  )
