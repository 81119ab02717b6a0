import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './setting-row.module.css'

interface SettingRowProps {
  title: ReactNode
  description?: ReactNode
  /** A switch, field or button on the right. */
  control?: ReactNode
  /** Content that needs the whole width: a folder, more switches, a message. */
  children?: ReactNode
}

/** One setting. A thin line separates it from the next one. */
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
  /** For a field, which is higher than a switch. */
  hasField?: boolean
  children: ReactNode
}

/** A name with its switch, inside a setting with several of them. */
export const SettingLine = ({ name, hasField = false, children }: SettingLineProps) => (
  <div className={clsx(styles.line, hasField && styles.hasField)}>
    <span>{name}</span>
    <div className={styles.control}>{children}</div>
  </div>
)
