/** The dialogs in which members choose the default devkit for their cards, or another devkit for a single build. */
import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { t, tPlain } from '../../texts/texts.ts'
import { Button, ButtonVariant, Radio, RowActions } from '../../widgets/screen/screen.ts'
import { ConnectionBadge, DefaultBadge, DevkitBadge } from '../kit/badges.tsx'
import {
  AddressHead,
  Cell,
  ConnectButton,
  ConnectingRow,
  Head,
  Row,
  SelectDevkitDialog,
  StatusHead,
} from '../kit/select-devkit-dialog.tsx'
import { getNintendoSwitchErrorMessage } from './devkits.ts'
import type { SwitchDevkits } from './devkits.ts'
import { useConnectingSwitches } from './use-connecting.tsx'

const title = t('GameInstallation.NintendoSwitch.selectDevkitModal.title')
const info = t('GameInstallation.NintendoSwitch.selectDevkitModal.desc')

interface ChooseDevkitDialogProps {
  devkits: SwitchDevkits
  onClose(): void
}

/** Connects devkits and notifies the member. `statusOf` returns what is known about a devkit that is not connected. */
function useToldConnecting(devkits: SwitchDevkits) {
  const notify = useNotify()
  const { start, question, taken } = useConnectingSwitches(devkits, {
    onConnected(address) {
      const isDefault = devkits.list?.some((devkit) => devkit.isDefault && devkit.address === address)
      const text = isDefault
        ? t('InstallationView.nintendoSwitch.selectionDialog.notification.defaultConnected')
        : tPlain('InstallationView.nintendoSwitch.selectionDialog.notification.connected', {
            ipAddress: address,
          })
      notify.success(text, TOAST_MS)
    },
  })
  const statusOf = (address: string) => address === taken && <DevkitBadge>In use</DevkitBadge>
  return { start, question, statusOf }
}

export function NintendoSwitchDefaultDevkitDialog({ devkits, onClose }: ChooseDevkitDialogProps) {
  const { start, question, statusOf } = useToldConnecting(devkits)
  const notify = useNotify()

  async function setDefault(address: string): Promise<void> {
    const told = await devkits.setDefault(address)
    if (told && isLeft(told)) notify.warn(getNintendoSwitchErrorMessage(told.left))
  }
  return (
    <>
      <SelectDevkitDialog title={title} info={info} onClose={onClose}>
        {devkits.list?.map((devkit) => (
          <ConnectingRow
            key={devkit.address}
            {...devkit}
            status={statusOf(devkit.address)}
            onDefault={() => void setDefault(devkit.address)}
            onConnect={() => void start(devkit.address)}
          />
        ))}
      </SelectDevkitDialog>
      {question}
    </>
  )
}

interface SendElsewhereDialogProps extends ChooseDevkitDialogProps {
  onSend(address: string): Promise<void>
}

/** Offers the deploy only for devkits that are connected. */
export function NintendoSwitchOtherDevkitsDialog({ devkits, onSend, onClose }: SendElsewhereDialogProps) {
  const { start, question, statusOf } = useToldConnecting(devkits)
  const [address, setAddress] = useState<string | null>(null)
  const chosen = devkits.list?.find(
    (devkit) => devkit.address === address && devkit.connection === 'connected',
  )
  const { isBusy, run } = useTask()

  async function send(): Promise<void> {
    if (chosen) await onSend(chosen.address)
    onClose()
  }
  return (
    <>
      <SelectDevkitDialog
        title={title}
        info={info}
        onClose={onClose}
        tableHead={
          <>
            <Head style={{ width: 40 }} />
            <AddressHead />
            <StatusHead />
            <Head style={{ width: 136 }} />
          </>
        }
        dialogFooter={
          chosen && (
            <Button fixed buttonVariant={ButtonVariant.primary} isLoading={isBusy} onClick={() => run(send)}>
              {t('GameInstallation.NintendoSwitch.Deploy')}
            </Button>
          )
        }
      >
        {devkits.list?.map(({ connection, isDefault, ...devkit }) => {
          const choose = connection === 'connected' ? () => setAddress(devkit.address) : undefined
          return (
            <Row key={devkit.address} isChosen={devkit.address === chosen?.address} onChoose={choose}>
              <Cell>
                <Radio
                  name={devkit.address}
                  checked={devkit.address === chosen?.address}
                  disabled={!choose}
                  onClick={() => choose?.()}
                />
              </Cell>
              <Cell>{devkit.address}</Cell>
              <Cell>
                {(connection === 'none' && statusOf(devkit.address)) || (
                  <ConnectionBadge connection={connection} />
                )}{' '}
                {isDefault && <DefaultBadge />}
              </Cell>
              <Cell>
                <RowActions>
                  <ConnectButton connection={connection} onConnect={() => void start(devkit.address)} />
                </RowActions>
              </Cell>
            </Row>
          )
        })}
      </SelectDevkitDialog>
      {question}
    </>
  )
}
