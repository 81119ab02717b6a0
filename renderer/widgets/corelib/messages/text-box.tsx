/*
 * Renders a message box whose variant selects both the icon and a class of the stylesheet, while
 * sizes and spacing come from props as inline styles.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { InfoCircleSolidIcon, WarningCircleIcon } from '../../../icons/core/core-icons.ts'
import styles from './text-box.module.css'

/**
 * The names are also used as keys of the stylesheet module, so a new variant needs a class of the
 * same name.
 */
export const TextBoxVariant = Enum('warning', 'info', 'error')
export type TextBoxVariant = NameOf<typeof TextBoxVariant>

interface TextBoxProps {
  title?: ReactNode
  message: ReactNode
  messageBoxVariant?: TextBoxVariant
  className?: string
  padding?: number | string
  borderRadius?: number | string
  iconSize?: number
  /** Space between icon and text. */
  gap?: number | string
}

/** A message with an icon, on a background in the colour of its type. */
export function TextBox(props: TextBoxProps) {
  const { title, message, messageBoxVariant = TextBoxVariant.info, className } = props
  // `borderRadius` has no default: React leaves out an undefined style, so the stylesheet still
  // decides. Plain numbers become pixels, so a `gap` of 10 is 10px.
  const { padding = '10px 12px', borderRadius, iconSize = 24, gap = 10 } = props
  const isInfo = messageBoxVariant === TextBoxVariant.info
  // Warning and error share an icon and differ only by their class.
  const Icon = isInfo ? InfoCircleSolidIcon : WarningCircleIcon
  return (
    <div
      className={clsx(styles.messageBox, styles[messageBoxVariant], className)}
      style={{ padding, borderRadius, gap }}
    >
      <Icon size={iconSize} isUseDefaultColor={false} />
      <div className={styles.message}>
        {title && <p className={styles.title}>{title}</p>}
        {message}
      </div>
    </div>
  )
}
