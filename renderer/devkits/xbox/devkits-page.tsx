import { useEffect, useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { PlatformSymbol } from '../../foundation/platforms/platforms.ts'
import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { transformPlatformName } from '../../foundation/vocabulary/constants.ts'
import { CheckIcon } from '../../icons/app/app-icons.ts'
import { EditIcon, HelpIcon, TrashCanIcon } from '../../icons/core/core-icons.ts'
import { useAutomationTrackPersistor } from '../../installation-orchestration/automation/automation.ts'
import { t } from '../../texts/texts.ts'
import {
  DropdownItem,
  FormDialog,
  Input,
  InputLabel,
  LoadingState,
  Property,
  SectionHead,
} from '../../widgets/screen/screen.ts'
import { AddDevkitDialog } from '../kit/add-devkit-dialog.tsx'
import { DevkitBadge } from '../kit/badges.tsx'
import { AddDeviceCard, DeviceCard, DeviceCards } from '../kit/device-card.tsx'
import { InstallTools } from '../kit/missing-tools.tsx'
import { useXboxDevkits, useXboxTools } from './devkits.ts'
import type { XboxDevkit, XboxDevkits } from './devkits.ts'
import { isAsking, LinkBadge } from './link-badge.tsx'
import { useXboxLink } from './link.ts'

/** The Xbox tab of the Devices page. */
export function XboxManagerPage() {
  const { phase } = useXboxTools()
  if (phase === 'asking') return <LoadingState />
  if (phase === 'ready') return <Devkits />
  return <InstallTools title={t('xboxManager.warning.title')} hint="xboxManager.warning.description" />
}

function Devkits() {
  const devkits = useXboxDevkits()
  const [isAdding, setIsAdding] = useState(false)
  useEffect(() => void diagnosticLogProxy.writeLog('Open XboxManager Page'), [])
  if (!devkits.list) return <LoadingState />

  const add = async (address: string, name: string) =>
    (await devkits.add(address, name)) ? null : `${address} could not be added`
  return (
    <>
      <SectionHead>Xbox Devkit Manager</SectionHead>
      <DeviceCards>
        {devkits.list.map((devkit) => (
          <DevkitCard key={devkit.address} devkits={devkits} devkit={devkit} />
        ))}
        <AddDeviceCard onClick={() => setIsAdding(true)} />
      </DeviceCards>
      {isAdding && (
        <AddDevkitDialog
          hasName
          known={devkits.list.map(({ address }) => address)}
          onAdd={add}
          onClose={() => setIsAdding(false)}
        />
      )}
    </>
  )
}

interface DevkitProps {
  devkits: XboxDevkits
  devkit: XboxDevkit
}

function DevkitCard({ devkits, devkit }: DevkitProps) {
  const { address, name, type, isDefault } = devkit
  const link = useXboxLink(address)
  const { alias, info } = link.data ?? {}
  const [isEditing, setIsEditing] = useState(false)
  const wishes = useAutomationTrackPersistor()
  const notify = useNotify()

  async function setDefault(): Promise<void> {
    if (type && !(await devkits.setDefault(address, type)))
      notify.warn(`${address} could not be made the default`)
  }
  async function remove(): Promise<void> {
    if (await devkits.remove(address)) await wishes?.removeTrackByDevkitAddress(address)
    else notify.warn(`${address} could not be removed`)
  }

  return (
    <>
      <DeviceCard
        name={name || '-'}
        isHere={Boolean(link.data)}
        isBusy={isAsking(link)}
        line={
          <>
            <span>
              {type ? <PlatformSymbol platform={type} /> : <HelpIcon size={14} />}
              {type && transformPlatformName(type)}
            </span>
            <b>{address}</b>
          </>
        }
        badges={
          <>
            {type === null && <DevkitBadge>UNREGISTERED</DevkitBadge>}
            <LinkBadge link={link} />
            {isDefault && <DevkitBadge>DEFAULT</DevkitBadge>}
          </>
        }
        facts={
          <>
            <Property name="Console Version:">
              {info?.friendlyRecoveryEdition || '-'} / {info?.osVersion || '-'}
            </Property>
            <Property name="Host:">{alias?.host || '-'}</Property>
            <Property name="System:">{alias?.system || '-'}</Property>
            <Property name="Title:">{alias?.title || '-'}</Property>
          </>
        }
        menu={
          <>
            <DropdownItem onClick={() => setIsEditing(true)}>
              <EditIcon size={16} />
              Edit Device
            </DropdownItem>
            {type && !isDefault && (
              <DropdownItem onClick={() => void setDefault()}>
                <CheckIcon size={16} />
                Set Default Device
              </DropdownItem>
            )}
            <DropdownItem isDestructive onClick={() => void remove()}>
              <TrashCanIcon size={16} />
              Remove Device
            </DropdownItem>
          </>
        }
      />
      {isEditing && <EditDialog devkits={devkits} devkit={devkit} onClose={() => setIsEditing(false)} />}
    </>
  )
}

/** Only the name can be changed, since another address means another devkit. */
function EditDialog({ devkits, devkit, onClose }: DevkitProps & { onClose(): void }) {
  const { address } = devkit
  const [name, setName] = useState(devkit.name)
  const { isBusy, run } = useTask()
  const notify = useNotify()

  async function edit(): Promise<void> {
    if (await devkits.rename(address, name.trim())) onClose()
    else notify.warn(`${address} could not be changed`)
  }
  return (
    <FormDialog
      title="Edit Device"
      action="Edit"
      isBusy={isBusy}
      onAction={() => run(edit)}
      onClose={onClose}
    >
      <Input
        inputLabel={<InputLabel label="IP Address" required />}
        disabled
        inputProps={{ value: address, readOnly: true }}
      />
      <Input
        inputLabel={<InputLabel label="Device Name" />}
        inputProps={{ autoFocus: true, value: name, onChange: ({ target }) => setName(target.value) }}
      />
    </FormDialog>
  )
}
