import styles from './busy-line.module.css'

/** A progress line for work that takes an unknown time. */
export const BusyLine = () => <div className={styles.line} />
