import styles from './address-tag.module.css'

/** The address of a registered device. */
export const AddressTag = ({ children }: { children: string }) => (
  <span className={styles.address}>{children}</span>
)

/** The address as a cell in a table of devices. */
export const AddressCell = ({ children }: { children: string }) => (
  <td style={{ width: 134 }}>
    <AddressTag>{children}</AddressTag>
  </td>
)
