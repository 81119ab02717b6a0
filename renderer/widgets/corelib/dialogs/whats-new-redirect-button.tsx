import { buildSettings } from '../../../../shared/build-settings.ts'
import { WhatsNewIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { CorelibTooltip } from '../texts/tooltip.tsx'
import { TypographyStyles } from '../texts/typography.ts'
import styles from './whats-new.module.css'

interface WhatsNewRedirectButtonProps {
  isShowText?: boolean
  textClassNames?: string
}

export function WhatsNewRedirectButton(props: WhatsNewRedirectButtonProps) {
  const { isShowText = true, textClassNames = TypographyStyles.p3 } = props
  const text = t('whatsNew.redirectButton')
  const { releaseNotes } = buildSettings.links
  if (!releaseNotes) return null
  return (
    <a
      className={styles.redirectButton}
      href={releaseNotes}
      target="_blank"
      rel="noreferrer"
      aria-label={text}
    >
      <CorelibTooltip id="whatsNewTooltip" content={text} place="right" isVisible={!isShowText}>
        <WhatsNewIcon size={20} />
      </CorelibTooltip>
      {isShowText && <span className={textClassNames}>{text}</span>}
    </a>
  )
}
