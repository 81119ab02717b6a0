import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { DevkitBadge } from '../kit/badges.tsx'
import { ConnectingRow, SelectDevkitDialog } from '../kit/select-devkit-dialog.tsx'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'
import { useConnectingConsoles } from './use-connecting.tsx'

interface ConnectDevkitDialogProps {
  console: 'PS4' | 'PS5'
  devkits: ConsoleDevkits
  onClose(): void
}

/** The dialog in which members connect a devkit for their cards, and make it the default. */
export function ConnectDevkitDialog({ console, devkits, onClose }: ConnectDevkitDialogProps) {
  const notify = useNotify()
  const list = devkits.list ?? []
  const { start, force, question } = useConnectingConsoles(devkits, {
    onConnected(address) {
      const isDefault = list.some((devkit) => devkit.isDefault && devkit.address === address)
      const text = t('InstallationPS5.connect.success')
      notify.success(isDefault ? text.replace('PS5', console) : `${address} is connected`, TOAST_MS)
      onClose()
    },
  })
  async function setDefault({ address }: ConsoleDevkit): Promise<void> {
    const isDone = await devkits.setDefault(address)
    const text = t('InstallationPS5.defaultDevkit.success')
    if (isDone) notify.success(text.replace('PS5', console), TOAST_MS)
    else if (isDone === false) notify.warn(`${address} could not be made the default`)
  }
  return (
    <>
      <SelectDevkitDialog platformName={console === 'PS5' ? 'ps5' : 'ps4'} onClose={onClose}>
        {list.map((devkit) => (
          <ConnectingRow
            key={devkit.address}
            {...devkit}
            connecting={console === 'PS4' ? 'Connecting...' : undefined}
            status={devkit.use === 'free' ? <DevkitBadge isGood>Available</DevkitBadge> : devkit.holder}
            onDefault={() => void setDefault(devkit)}
            onConnect={() => start(devkit)}
            onReconnect={() => force(devkit.address)}
          />
        ))}
      </SelectDevkitDialog>
      {question}
    </>
  )
}
