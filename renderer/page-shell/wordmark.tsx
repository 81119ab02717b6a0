import clsx from 'clsx'

import { EnvironmentTag, squareLogo } from '../widgets/screen/screen.ts'
import styles from './wordmark.module.css'

/** The product's sign and name, for the screens before the hub's pages. */
export const Wordmark = ({ className }: { className?: string }) => (
  <span className={clsx(styles.wordmark, className)}>
    <img src={squareLogo} alt="" className={styles.sign} />
    Kelvo
    <EnvironmentTag />
  </span>
)
