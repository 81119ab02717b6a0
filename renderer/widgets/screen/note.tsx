import clsx from 'clsx'
import type { ComponentType, ReactNode } from 'react'

import {
  CheckCircleIcon,
  ErrorStrokeIcon,
  NotificationErrorIcon,
  NotificationNormalIcon,
  WarningOutlineIcon,
} from '../../icons/app/app-icons.ts'
import styles from './note.module.css'

type NoteType = 'ok' | 'info' | 'warning' | 'error' | 'failed'

const icons: Record<NoteType, ComponentType<{ size?: number }>> = {
  ok: CheckCircleIcon,
  info: NotificationNormalIcon,
  warning: WarningOutlineIcon,
  error: ErrorStrokeIcon,
  failed: NotificationErrorIcon,
}

interface NoteProps {
  type?: NoteType
  children: ReactNode
}

/** One line beside or below the thing it is about: "Broken file", "Limit cannot be less than 1000 KB/s". */
export function Note({ type = 'info', children }: NoteProps) {
  const Icon = icons[type]
  return (
    <span className={clsx(styles.note, styles[type])}>
      <Icon size={14} />
      <span>{children}</span>
    </span>
  )
}
