/** Small elements that the lists, the timeline and the details of hitches share. */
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
  /** The number of decimals. The colour depends on the unrounded value. */
  digits?: number
}

export const Fps = ({ value, digits }: FpsProps) => (
  <Text className={styles[judgeFps(value)]}>{digits === undefined ? value : value.toFixed(digits)}</Text>
)

/** Games may send many decimals. If there is not enough space, the number is cut but not its unit. */
export const Milliseconds = ({ value }: { value: number | string }) => (
  <span className={styles.time}>
    <Text>{value}</Text>
    <span className={styles.unit}>ms</span>
  </span>
)

/** Some games don't report the names of their levels. */
export const LevelName = ({ name }: { name: string }) =>
  name ? <Text>{cutLongText(name)}</Text> : <i className={styles.unknown}>{t('hitchReporter.unknownMap')}</i>

interface ShortIdProps {
  id: string
  length?: number
  isChip?: boolean
}

/** Shows the start of an id. The tooltip contains the whole id. */
export const ShortId = ({ id, length = 8, isChip = false }: ShortIdProps) => (
  <Text className={clsx(styles.id, isChip && styles.chip)} tooltipText={cutLongText(id)}>
    {id.slice(0, length)}
  </Text>
)
