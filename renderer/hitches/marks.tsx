/** What looks the same in the lists of drops, in the timeline and in the inspector. */
import clsx from 'clsx'

import type { Bottleneck } from '../../shared/api/hitches/records.ts'
import { cutLongText } from '../foundation/helpers/helpers.ts'
import { t } from '../texts/texts.ts'
import { Badge, BadgeStyles, Text } from '../widgets/screen/screen.ts'
import styles from './marks.module.css'
import { judgeFps } from './rules.ts'

export const BottleneckBadge = ({ bottleneck }: { bottleneck: Bottleneck }) => (
  <Badge className={clsx(BadgeStyles.normalCase, styles.thread, styles[bottleneck])}>{bottleneck}</Badge>
)

interface FpsProps {
  value: number
  /** After the point. The colour goes by the exact value. */
  digits?: number
}

export const Fps = ({ value, digits }: FpsProps) => (
  <Text className={styles[judgeFps(value)]}>{digits === undefined ? value : value.toFixed(digits)}</Text>
)

/** Games may send many digits. The number is cut where it has no room, and its unit stays. */
export const Milliseconds = ({ value }: { value: number | string }) => (
  <span className={styles.time}>
    <Text>{value}</Text>
    <span className={styles.unit}>ms</span>
  </span>
)

/** Not every game names its levels. */
export const LevelName = ({ name }: { name: string }) =>
  name ? <Text>{cutLongText(name)}</Text> : <i className={styles.unknown}>{t('hitchReporter.unknownMap')}</i>

interface ShortIdProps {
  id: string
  length?: number
  isChip?: boolean
}

/** The whole id shows under the pointer. */
export const ShortId = ({ id, length = 8, isChip = false }: ShortIdProps) => (
  <Text className={clsx(styles.id, isChip && styles.chip)} tooltipText={cutLongText(id)}>
    {id.slice(0, length)}
  </Text>
)
