import { useState } from 'react'
import type { ReactNode } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { DropdownItem, StatusDot } from '../../widgets/screen/screen.ts'
import { AddDevkitDialog } from '../kit/add-devkit-dialog.tsx'
import { StateBadges } from '../kit/badges.tsx'
import { AddDeviceCard, AddingDevicesCard, DeviceCard, WaitingDeviceCard } from '../kit/device-card.tsx'
import { findFailureWords } from '../kit/failure-words.ts'
import type { ConsoleDevkit, ConsoleDevkits, Power } from './devkits.ts'
import { useConnectingConsoles } from './use-connecting.tsx'

/** While the power state changes, the line stays empty. */
const powerLines: Record<Power, ReactNode> = {
  on: <StatusDot state="ok">Power ON</StatusDot>,
  resting: <StatusDot state="ok">Power ON: Standby</StatusDot>,
  standby: <StatusDot state="ok">Standby</StatusDot>,
  suspended: <StatusDot state="wait">Suspend</StatusDot>,
  off: <StatusDot state="off">Power OFF</StatusDot>,
  unknown: <StatusDot state="none">{t('ps5Manager.powerStatus.unknown')}</StatusDot>,
  'coming on': ' ',
  changing: ' ',
}

const usualTexts = { setDefault: 'Set Default', sdkVersion: 'SDK Version:', connecting: 'Connecting' }

interface DevkitCardProps {
  devkits: ConsoleDevkits
  devkit: ConsoleDevkit
  texts: typeof usualTexts
  onConnect(devkit: ConsoleDevkit): void
}

function DevkitCard({ devkits, devkit, texts, onConnect }: DevkitCardProps) {
  const notify = useNotify()
  const { address, name, sdkVersion, connection, isDefault, isSettingDefault } = devkit
  if (devkit.isRemoving) return <WaitingDeviceCard />

  async function setDefault(): Promise<void> {
    if ((await devkits.setDefault(address)) === false) notify.warn(`${address} could not be made the default`)
  }
  async function remove(): Promise<void> {
    if ((await devkits.remove(address)) === false) notify.warn(`${address} could not be removed`)
  }

  return (
    <DeviceCard
      name={name || address}
      isHere={connection === 'connected'}
      line={
        <>
          {address}
          <span>
            {texts.sdkVersion} <b>{sdkVersion || '-'}</b>
          </span>
        </>
      }
      badges={<StateBadges {...devkit} connecting={texts.connecting} />}
      isBusy={isSettingDefault || connection === 'connecting' || connection === 'disconnecting'}
      foot={powerLines[devkit.power]}
      menu={
        <>
          {!isDefault && <DropdownItem onClick={() => void setDefault()}>{texts.setDefault}</DropdownItem>}
          {connection === 'none' && (
            <DropdownItem onClick={() => onConnect(devkit)}>
              {t('ps5Manager.localDevice.connect')}
            </DropdownItem>
          )}
          <DropdownItem isDestructive onClick={() => void remove()}>
            {t('ps5Manager.localDevice.removeDevice')}
          </DropdownItem>
        </>
      }
    />
  )
}

interface DevkitCardsProps {
  devkits: ConsoleDevkits
  list: readonly ConsoleDevkit[]
  /** Replace the usual texts. */
  texts?: Partial<typeof usualTexts>
  /** See `useConnectingConsoles`. */
  triesMeanwhile?: boolean
}

/** One card for each devkit. */
export function DevkitCards({ devkits, list, texts, triesMeanwhile = false }: DevkitCardsProps) {
  const connecting = useConnectingConsoles(devkits, { triesMeanwhile })
  return (
    <>
      {list.map((devkit) => (
        <DevkitCard
          key={devkit.address}
          devkits={devkits}
          devkit={devkit}
          texts={{ ...usualTexts, ...texts }}
          onConnect={connecting.start}
        />
      ))}
      {connecting.question}
    </>
  )
}

/** The card that adds a devkit by its address. */
export function AddDevkit({ devkits }: { devkits: ConsoleDevkits }) {
  const [isAdding, setIsAdding] = useState(false)
  const known = devkits.list?.map(({ address }) => address) ?? []

  async function add(address: string): Promise<string | null> {
    const added = await devkits.addByMember(address)
    if (!added || !isLeft(added)) return null
    const unknown = t('ps5Manager.addToLocal.defaultError')
    return findFailureWords(added.left) || unknown
  }

  return (
    <>
      <AddingDevicesCard adding={devkits.adding} known={known} />
      <AddDeviceCard onClick={() => setIsAdding(true)} />
      {isAdding && <AddDevkitDialog known={known} onAdd={add} onClose={() => setIsAdding(false)} />}
    </>
  )
}
