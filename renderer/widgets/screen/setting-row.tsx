import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './setting-row.module.css'

interface SettingRowProps {
  title: ReactNode
  description?: ReactNode
  /** A switch, a field or a button at the right edge. */
  control?: ReactNode
  /** Whatever needs the whole width: a folder, further switches, a message. */
  children?: ReactNode
}

/** One setting. Those that follow one another are parted by soft lines. */
export const SettingRow = ({ title, description, control, children }: SettingRowProps) => (
  <section className={styles.row}>
    <div className={styles.head}>
      <div className={styles.texts}>
        <h3>{title}</h3>
        {description && <p>{description}</p>}
      </div>
      {control && <div className={styles.control}>{control}</div>}
    </div>
    {children}
  </section>
)

interface SettingLineProps {
  name: ReactNode
  /** Fields are higher than switches. */
  hasField?: boolean
  children: ReactNode
}

/** A name and its switch within a setting that has several. */
export const SettingLine = ({ name, hasField = false, children }: SettingLineProps) => (
  <div className={clsx(styles.line, hasField && styles.hasField)}>
    <span>{name}</span>
    <div className={styles.control}>{children}</div>
  </div>
)
