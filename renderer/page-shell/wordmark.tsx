import clsx from 'clsx'

import { KelvoLogoWithTag } from '../widgets/app/kelvo-logo-with-tag.tsx'
import styles from './wordmark.module.css'

/** The product's sign and name, for the screens before the hub's pages. */
export const Wordmark = ({ className }: { className?: string }) => (
  <div className={clsx(styles.wordmark, className)}>
    <KelvoLogoWithTag isSquare className={styles.sign} />
    <span aria-hidden>Kelvo</span>
  </div>
)
