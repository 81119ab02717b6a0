import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './disk-bar.module.css'

export interface DiskPart {
  name: string
  bytes: number
  /** The size as text, such as "254 GB". */
  text: ReactNode
}

interface DiskBarProps {
  /** What uses the disk, the most important part first. Each part has a fainter colour than the one before. */
  parts: readonly DiskPart[]
  free: DiskPart
}

/** Shows what uses a disk's space. Free space is only outlined. */
export function DiskBar({ parts, free }: DiskBarProps) {
  const all = [...parts, free]
  const lookOf = (part: DiskPart) => clsx(styles.part, part === free && styles.free)
  return (
    <div className={styles.disk}>
      <div className={styles.bar} aria-hidden>
        {all
          .filter(({ bytes }) => bytes > 0)
          .map((part) => (
            <span key={part.name} className={lookOf(part)} style={styleOf(part)} />
          ))}
      </div>
      <ul className={styles.legend}>
        {all.map((part) => (
          <li key={part.name}>
            <i className={lookOf(part)} style={{ ...styleOf(part), flexGrow: 0 }} />
            {part.name}
            <b>{part.text}</b>
          </li>
        ))}
      </ul>
    </div>
  )

  function styleOf(part: DiskPart) {
    const place = parts.indexOf(part)
    const strength = place === -1 ? undefined : STRENGTHS[Math.min(place, STRENGTHS.length - 1)]
    return { flexGrow: part.bytes, opacity: strength }
  }
}

const STRENGTHS = [0.64, 0.36, 0.16]
