import { useEffect, useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { DropdownItem } from '../../widgets/screen/screen.ts'
import { AddDevkitDialog } from '../kit/add-devkit-dialog.tsx'
import { StateBadges } from '../kit/badges.tsx'
import { AddDeviceCard, AddingDevicesCard, DeviceCard, WaitingDeviceCard } from '../kit/device-card.tsx'
import { DevkitList } from '../kit/devkit-list.tsx'
import { DiscoverButton } from '../kit/discover-button.tsx'
import { InstallTools } from '../kit/missing-tools.tsx'
import { getNintendoSwitchErrorMessage, useSwitchDevkits, useSwitchFirmware } from './devkits.ts'
import type { SwitchDevkit, SwitchDevkits } from './devkits.ts'
import { useConnectingSwitches } from './use-connecting.tsx'

/** The Nintendo Switch tab of the Devices page. */
export function NintendoSwitchManagerPage() {
  const devkits = useSwitchDevkits()
  const { list } = devkits
  useEffect(() => void diagnosticLogProxy.writeLog('Open NintendoSwitchManager Page'), [])
  if (list === null) {
    return (
      <InstallTools
        title={t('nintendoSwitchManager.warning.title')}
        hint="nintendoSwitchManager.warning.description"
      />
    )
  }
  async function discover(): Promise<boolean> {
    const told = await devkits.discover()
    return !told || !isLeft(told)
  }
  return (
    <DevkitList
      title="Nintendo Switch Devkit Manager"
      right={<DiscoverButton isDiscovering={devkits.isDiscovering} discover={discover} />}
      devkits={{ ...devkits, list }}
    >
      {(listed) => <Devkits devkits={devkits} list={listed} />}
    </DevkitList>
  )
}

function Devkits({ devkits, list }: { devkits: SwitchDevkits; list: readonly SwitchDevkit[] }) {
  const { start, question } = useConnectingSwitches(devkits)
  const [isAdding, setIsAdding] = useState(false)
  const known = list.map(({ address }) => address)

  async function add(address: string): Promise<string | null> {
    const told = await devkits.add(address)
    return told && isLeft(told) ? getNintendoSwitchErrorMessage(told.left) : null
  }
  return (
    <>
      {list.map((devkit) => (
        <DevkitCard
          key={devkit.address}
          devkits={devkits}
          devkit={devkit}
          onConnect={() => void start(devkit.address)}
        />
      ))}
      <AddingDevicesCard adding={devkits.adding} known={known} />
      <AddDeviceCard onClick={() => setIsAdding(true)} />
      {isAdding && <AddDevkitDialog known={known} onAdd={add} onClose={() => setIsAdding(false)} />}
      {question}
    </>
  )
}

interface DevkitCardProps {
  devkits: SwitchDevkits
  devkit: SwitchDevkit
  onConnect(): void
}

function DevkitCard({ devkits, devkit, onConnect }: DevkitCardProps) {
  const { address, name, connection, isDefault, isSettingDefault } = devkit
  const { data: firmware } = useSwitchFirmware(connection === 'connected' ? address : null)
  const notify = useNotify()
  if (devkit.isRemoving) return <WaitingDeviceCard />

  async function tell(acting: ReturnType<SwitchDevkits['remove']>): Promise<void> {
    const told = await acting
    if (told && isLeft(told)) notify.warn(getNintendoSwitchErrorMessage(told.left))
  }
  return (
    <DeviceCard
      name={name || address}
      isHere={connection === 'connected'}
      isBusy={isSettingDefault || connection === 'connecting' || connection === 'disconnecting'}
      line={
        <>
          {address}
          <span>
            SDK Version: <b>{firmware || '-'}</b>
          </span>
        </>
      }
      badges={<StateBadges {...devkit} />}
      menu={
        <>
          {!isDefault && (
            <DropdownItem onClick={() => void tell(devkits.setDefault(address))}>
              {t('InstallationView.nintendoSwitch.setDefault')}
            </DropdownItem>
          )}
          {connection === 'none' && (
            <DropdownItem onClick={onConnect}>{t('InstallationView.nintendoSwitch.connect')}</DropdownItem>
          )}
          {connection === 'connected' && (
            <DropdownItem onClick={() => void tell(devkits.disconnect(address))}>
              {t('InstallationView.nintendoSwitch.disconnect')}
            </DropdownItem>
          )}
          <DropdownItem isDestructive onClick={() => void tell(devkits.remove(address))}>
            {t('InstallationView.nintendoSwitch.removeDevice')}
          </DropdownItem>
        </>
      }
    />
  )
}
