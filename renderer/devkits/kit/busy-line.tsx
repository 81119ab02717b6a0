import styles from './busy-line.module.css'

/** Something is under way in a card, and nobody knows how long it will take. */
export const BusyLine = () => <div className={styles.line} />
