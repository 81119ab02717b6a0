import clsx from 'clsx'

import { EnvironmentTag } from '../widgets/app/kelvo-logo-with-tag.tsx'
import sign from '../widgets/app/kelvo-logo-square.svg'
import styles from './wordmark.module.css'

/** The product's sign and name, for the screens before the hub's pages. */
export const Wordmark = ({ className }: { className?: string }) => (
  <div className={clsx(styles.wordmark, className)}>
    <img src={sign} alt="" className={styles.sign} />
    Kelvo
    <EnvironmentTag />
  </div>
)
