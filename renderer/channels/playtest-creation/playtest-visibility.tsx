/*
 * Turns the channel's `public` flag into an icon, a short word and a tooltip that spells the word
 * out. It holds no state and offers no choice, since `toSchedule` copies the same flag into the
 * schedule.
 */
import { useId } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { GlobeIcon, LockIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { InfoTooltipIcon } from '../../widgets/screen/screen.ts'
import styles from './playtest-creation.module.css'

/** Shows who may see the playtest: the same people as its source channel. */
export function PlaytestVisibility({ channel }: { channel: ChannelDetail }) {
  // A generated id keeps tooltips apart when several are on the page.
  const tooltipId = useId()
  // Picked as one tuple so that icon, name and explanation cannot disagree.
  const [Icon, name, meaning] = channel.public
    ? [GlobeIcon, t('createPlaytestDialog.visibility.public'), t('AppComponent.channel.checkbox.public')]
    : [LockIcon, t('createPlaytestDialog.visibility.private'), t('AppComponent.channel.checkbox.private')]
  return (
    <div className={styles.visibility}>
      <Icon size={16} />
      {name}
      <InfoTooltipIcon tooltipId={tooltipId} content={meaning} size={16} color={styles.muted} />
    </div>
  )
}
