import clsx from 'clsx'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../shared/core/enum.ts'
import styles from './badge.module.css'

export const BadgeType = Enum('default', 'success', 'warning', 'info')
export type BadgeType = NameOf<typeof BadgeType>

export const BadgeSize = Enum('sm', 'xs')
export type BadgeSize = NameOf<typeof BadgeSize>

interface BadgeProps {
  label: ReactNode
  className?: string
  type?: BadgeType
  size?: BadgeSize
}

export const Badge = ({ label, className, type = BadgeType.default, size = BadgeSize.sm }: BadgeProps) => (
  <span className={clsx(styles.badge, styles[type], styles[size], className)}>{label}</span>
)
