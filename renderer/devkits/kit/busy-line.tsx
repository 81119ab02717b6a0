import styles from './busy-line.module.css'

/** A progress line for work of unknown length. */
export const BusyLine = () => <div className={styles.line} />
