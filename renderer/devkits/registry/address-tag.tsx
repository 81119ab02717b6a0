import styles from './address-tag.module.css'

/** Where a registered device is found. */
export const AddressTag = ({ children }: { children: string }) => (
  <span className={styles.address}>{children}</span>
)
