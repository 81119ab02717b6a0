import clsx from 'clsx'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { canBeCut } from '../../cut-texts/can-be-cut.tsx'
import styles from './badge.module.css'

export const BadgeType = Enum('default', 'success', 'warning', 'info')
export type BadgeType = NameOf<typeof BadgeType>

export const BadgeSize = Enum('sm', 'xs')
export type BadgeSize = NameOf<typeof BadgeSize>

/** Each badge has one of the colours. `normalCase` keeps the text's own case. */
export const BadgeStyles = {
  base: styles.base,
  green: styles.green,
  red: styles.red,
  yellow: styles.yellow,
  orange: styles.orange,
  normalCase: styles.normalCase,
  blue: styles.blue,
  deepBlue: styles.deepBlue,
}

const looks: Record<BadgeType, string> = {
  default: styles.base,
  success: styles.green,
  warning: styles.yellow,
  info: styles.deepBlue,
}

interface BadgeProps {
  label?: ReactNode
  /** An alternative to `label`. */
  children?: ReactNode
  /** Without it, a class of `BadgeStyles` sets the colour. */
  type?: BadgeType
  size?: BadgeSize
  className?: string
  title?: string
}

export const Badge = ({ label, children = label, type, size, className, title }: BadgeProps) => (
  <span
    className={clsx(styles.badge, size === 'xs' && styles.xs, type && looks[type], className)}
    title={title}
  >
    {canBeCut(children)}
  </span>
)
