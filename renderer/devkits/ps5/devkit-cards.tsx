import { useState } from 'react'

import type { PS5Device } from '../../../shared/devkits/ps5/records.ts'
import { PS5DevicePowerState } from '../../../shared/devkits/ps5/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { DropdownItem, DropdownItemStyles, StatusDot } from '../../widgets/screen/screen.ts'
import { AddDevkitDialog } from '../kit/add-devkit-dialog.tsx'
import { ConnectionBadge, DefaultBadge, SettingDefaultBadge } from '../kit/badges.tsx'
import type { Connection } from '../kit/badges.tsx'
import { AddDeviceCard, DeviceCard, WaitingDeviceCard } from '../kit/device-card.tsx'
import { findFailureWords } from '../kit/failure-words.ts'
import { ForceConnectDialog } from '../kit/force-connect-dialog.tsx'
import { findDevice } from './devkits.ts'
import type { PS5Devkits } from './devkits.ts'

const { DISPLAY_POWER_STATE_ON, DISPLAY_POWER_STATE_REST_MODE_SUSPEND_TO_STORAGE, DISPLAY_POWER_STATE_OFF } =
  PS5DevicePowerState

/** While the power changes, nothing is said of it. */
function PowerLine({ displayPowerState }: PS5Device) {
  switch (displayPowerState) {
    case DISPLAY_POWER_STATE_ON:
      return <StatusDot state="ok">Power ON</StatusDot>
    case DISPLAY_POWER_STATE_REST_MODE_SUSPEND_TO_STORAGE:
      return <StatusDot state="ok">Power ON: Standby</StatusDot>
    case DISPLAY_POWER_STATE_OFF:
      return <StatusDot state="off">Power OFF</StatusDot>
    case undefined:
      return <StatusDot state="none">{t('ps5Manager.powerStatus.unknown')}</StatusDot>
    default:
      return ' '
  }
}

function findConnection(devkits: PS5Devkits, device: PS5Device): Connection {
  if (devkits.isConnecting(device)) return 'connecting'
  if (devkits.isDisconnecting(device)) return 'disconnecting'
  return devkits.isConnected(device) ? 'connected' : 'none'
}

/** Asks before a devkit is taken from somebody, and tries without force meanwhile: it may just have become free. */
function useConnecting(devkits: PS5Devkits) {
  const notify = useNotify()
  const [taken, setTaken] = useState<string | null>(null)
  const { connect, forceReconnect, findOtherOwner, isConnected } = devkits

  function tellUnlessConnected(host: string, device: PS5Device | undefined): void {
    if (device && !isConnected(device)) notify.warn(`${host} could not be connected`)
  }
  async function start(device: PS5Device): Promise<void> {
    const host = device.hostName
    const isTaken = findOtherOwner(device) !== null
    if (isTaken) setTaken(host)
    const after = await connect(host)
    if (after && !isTaken) tellUnlessConnected(host, findDevice(after, host))
  }
  async function force(host: string): Promise<void> {
    setTaken(null)
    const after = await forceReconnect(host)
    if (after) tellUnlessConnected(host, findDevice(after, host))
  }
  const question = taken !== null && (
    <ForceConnectDialog address={taken} onConnect={() => void force(taken)} onClose={() => setTaken(null)} />
  )
  return { start, question }
}

interface DevkitCardProps {
  devkits: PS5Devkits
  device: PS5Device
  onConnect(device: PS5Device): Promise<void>
}

function DevkitCard({ devkits, device, onConnect }: DevkitCardProps) {
  const notify = useNotify()
  const { hostName, devkitName, sdkVersion } = device
  if (devkits.isRemoving(device)) return <WaitingDeviceCard />
  const connection = findConnection(devkits, device)
  const isDefault = devkits.defaultDevice?.hostName === hostName
  const isSettingDefault = devkits.isSettingDefault(device)

  async function setDefault(): Promise<void> {
    const after = await devkits.setDefaultDevice(hostName)
    if (after && !findDevice(after, hostName)?.default)
      notify.warn(`${hostName} could not be made the default`)
  }
  async function remove(): Promise<void> {
    const after = await devkits.deleteDevice(hostName)
    if (after && findDevice(after, hostName)) notify.warn(`${hostName} could not be removed`)
  }

  return (
    <DeviceCard
      name={devkitName || hostName}
      isHere={connection === 'connected'}
      line={
        <>
          {hostName}
          <span>
            {t('ps5Manager.sdkVersion')} <b>{sdkVersion || '-'}</b>
          </span>
        </>
      }
      badges={
        <>
          {isSettingDefault && <SettingDefaultBadge />}
          <ConnectionBadge connection={connection} />
          {isDefault && <DefaultBadge />}
        </>
      }
      isBusy={isSettingDefault || connection === 'connecting' || connection === 'disconnecting'}
      foot={<PowerLine {...device} />}
      menu={
        <>
          {!isDefault && (
            <DropdownItem onClick={() => void setDefault()}>
              {t('ps5Manager.localDevice.setDefault')}
            </DropdownItem>
          )}
          {connection === 'none' && (
            <DropdownItem onClick={() => void onConnect(device)}>
              {t('ps5Manager.localDevice.connect')}
            </DropdownItem>
          )}
          <DropdownItem className={DropdownItemStyles.destructive} onClick={() => void remove()}>
            {t('ps5Manager.localDevice.removeDevice')}
          </DropdownItem>
        </>
      }
    />
  )
}

/** One card for each devkit. */
export function DevkitCards({ devkits, devices }: { devkits: PS5Devkits; devices: readonly PS5Device[] }) {
  const connecting = useConnecting(devkits)
  return (
    <>
      {devices.map((device) => (
        <DevkitCard key={device.hostName} devkits={devkits} device={device} onConnect={connecting.start} />
      ))}
      {connecting.question}
    </>
  )
}

/** The card that adds a devkit by its address. */
export function AddDevkit({ devkits }: { devkits: PS5Devkits }) {
  const [isAdding, setIsAdding] = useState(false)
  const known = devkits.list?.map(({ hostName }) => hostName) ?? []

  async function add(address: string): Promise<string | null> {
    const added = await devkits.addDevice([address])
    if (!isLeft(added)) return null
    const unknown = t('ps5Manager.addToLocal.defaultError')
    return findFailureWords(added.left) || unknown
  }

  return (
    <>
      <AddDeviceCard onClick={() => setIsAdding(true)} />
      {isAdding && <AddDevkitDialog known={known} onAdd={add} onClose={() => setIsAdding(false)} />}
    </>
  )
}
