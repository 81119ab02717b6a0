/** The cards of the Devices page. */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { PlusIcon } from '../../icons/core/core-icons.ts'
import { DropdownMenu, PropertyList, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { BusyLine } from './busy-line.tsx'
import styles from './device-card.module.css'

export const DeviceCards = ({ children }: { children: ReactNode }) => (
  <section className={styles.cards}>{children}</section>
)

interface DeviceCardProps {
  name: ReactNode
  /** The device is connected to this machine, so its card has a filled background. */
  isHere: boolean
  /** Shown under the name: the address and the version. Important parts are in `<b>`. */
  line: ReactNode
  badges?: ReactNode
  /** `Property` elements. */
  facts?: ReactNode
  foot?: ReactNode
  /** `DropdownItem` elements. */
  menu?: ReactNode
  /** Shows a progress line for work that takes an unknown time. */
  isBusy?: boolean
}

export const DeviceCard = (props: DeviceCardProps) => (
  <article className={clsx(styles.card, props.isHere && styles.here)}>
    <header className={styles.head}>
      <b>{props.name}</b>
      {props.menu && <DropdownMenu items={props.menu} />}
    </header>
    <div className={styles.line}>{props.line}</div>
    {props.badges && <div className={styles.badges}>{props.badges}</div>}
    {props.facts && (
      <div className={styles.facts}>
        <PropertyList look="small">{props.facts}</PropertyList>
      </div>
    )}
    {props.isBusy && <BusyLine />}
    {props.foot && <footer className={styles.foot}>{props.foot}</footer>}
  </article>
)

/** Placeholder for a device that is being added or removed. */
export const WaitingDeviceCard = ({ children }: { children?: ReactNode }) => (
  <article className={clsx(styles.card, styles.waiting)}>{children ?? <ThreeDotsLoading />}</article>
)

interface AddingDevicesCardProps {
  /** The addresses of the devkits that are being added. */
  adding: readonly string[]
  known: readonly string[]
}

export function AddingDevicesCard({ adding, known }: AddingDevicesCardProps) {
  const { length } = adding.filter((address) => !known.includes(address))
  return length > 0 && <WaitingDeviceCard>Adding {length} devices</WaitingDeviceCard>
}

export const AddDeviceCard = ({ onClick }: { onClick(): void }) => (
  <button type="button" title="Add New Devkit" className={clsx(styles.card, styles.add)} onClick={onClick}>
    <PlusIcon size={24} />
  </button>
)
