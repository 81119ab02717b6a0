import clsx from 'clsx'

import { ArrowDownIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import styles from './drop-caption.module.css'

interface DropCaptionProps {
  isOverCard: boolean
  canAddTrack: boolean
}

/** Colours the page under its cards and says what a drop would do. */
export const DropCaption = ({ isOverCard, canAddTrack }: DropCaptionProps) => (
  <div className={clsx(styles.caption, isOverCard && styles.overCard)}>
    <p className={clsx(isOverCard && styles.meant)}>{t('AppComponent.overview.uploadOverlay.title')}</p>
    {canAddTrack && (
      <p className={clsx(!isOverCard && styles.meant)}>{t('AppComponent.overview.uploadOverlay.title1')}</p>
    )}
    <ArrowDownIcon size={16} />
  </div>
)
