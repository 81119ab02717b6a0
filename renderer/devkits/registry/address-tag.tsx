import styles from './address-tag.module.css'

/** Where a registered device is found. */
export const AddressTag = ({ children }: { children: string }) => (
  <span className={styles.address}>{children}</span>
)

/** In a table of devices. */
export const AddressCell = ({ children }: { children: string }) => (
  <td style={{ width: 134 }}>
    <AddressTag>{children}</AddressTag>
  </td>
)
