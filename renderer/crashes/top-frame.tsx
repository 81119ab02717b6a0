import type { ReactNode } from 'react'

import type { CrashCallstack } from '../../shared/api/crash-events/records.ts'
import { cutLongPath, cutLongText } from '../foundation/helpers/helpers.ts'
import { CodeIcon } from '../icons/core/core-icons.ts'
import styles from './top-frame.module.css'

interface TopFrameProps {
  frame: Pick<CrashCallstack, 'function' | 'location' | 'line_number'>
  icon?: ReactNode
}

/**
 * The function, file and line in which the game crashed. Shows nothing if they are unknown. A long path is cut at its
 * start, and the line number always stays visible.
 */
export function TopFrame({ frame, icon = <CodeIcon size={14} /> }: TopFrameProps) {
  const { function: name, location, line_number: line } = frame
  if (!name && !location) return null
  return (
    <span className={styles.frame}>
      {icon}
      <b>{cutLongText(name)}</b>{' '}
      <span className={styles.path}>
        <bdi>{cutLongPath(location)}</bdi>
      </span>{' '}
      <span className={styles.line}>:{line}</span>
    </span>
  )
}
