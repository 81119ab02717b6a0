import { useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant } from '../../widgets/screen/screen.ts'
import { DefaultBadge, DevkitBadge } from '../kit/badges.tsx'
import { AddressHead, ChoiceRow, Head, SelectDevkitDialog, StatusHead } from '../kit/select-devkit-dialog.tsx'
import { findAddressToAsk } from './console.ts'
import type { Console } from './console.ts'
import type { ConsoleDevkit } from './devkits.ts'
import { findBuild } from './titles.ts'
import { useSending } from './use-sending.ts'

interface SendElsewhereDialogProps extends DevkitPartProps {
  console: Console
  onClose(): void
}

/** A devkit that another member uses rejects every build. */
const canTakeBuilds = ({ use, connection }: ConsoleDevkit) => use === 'free' || connection === 'connected'

/** Returns the state of the build on a devkit, which need not be the default one. */
function useBuildOn(console: Console, folder: string, devkit: ConsoleDevkit | undefined) {
  const titles = console.useTitles(findAddressToAsk(devkit))
  const deploys = console.useDeploys(folder)
  const { isInstalled, processId } = findBuild(console.usePackage(folder).data, titles.data)
  return {
    isInstalled,
    isRunning: processId !== null,
    isOnItsWay: deploys.some(({ command }) => command.hostName === devkit?.address),
  }
}

interface DevkitRowProps {
  console: Console
  folder: string
  devkit: ConsoleDevkit
  isChosen: boolean
  onChoose(): void
}

function UsableRow({ console, folder, devkit, ...choice }: DevkitRowProps) {
  const build = useBuildOn(console, folder, devkit)
  return (
    <ChoiceRow
      {...choice}
      address={devkit.address}
      badges={
        <>
          <DevkitBadge isGood>Available</DevkitBadge>
          {devkit.isDefault && <DefaultBadge />}
          {build.isInstalled && <DevkitBadge isGood>Deployed</DevkitBadge>}
          {build.isOnItsWay && <DevkitBadge>Deploying</DevkitBadge>}
          {build.isRunning && <DevkitBadge isGood>Running</DevkitBadge>}
        </>
      }
    />
  )
}

const UnusableRow = ({ address, isDefault, use }: ConsoleDevkit) => (
  <ChoiceRow
    address={address}
    badges={
      <>
        {isDefault && <DefaultBadge />}
        <DevkitBadge>{use === 'unknown' ? 'Unknown' : 'In use'}</DevkitBadge>
      </>
    }
  />
)

/** Sends a build to any devkit, not only the default one, without starting it there. */
export function SendToOtherConsoleDialog({ console, onClose, ...part }: SendElsewhereDialogProps) {
  const folder = part.installation.current?.folder ?? ''
  const list = console.useDevkits().list ?? []
  const usable = list.filter(canTakeBuilds)
  const [address, setAddress] = useState(usable[0]?.address)
  // If the chosen devkit disappears, the member has to choose again, so that a build never goes to another one.
  const chosen = usable.find((devkit) => devkit.address === address)
  const { isInstalled, isOnItsWay } = useBuildOn(console, folder, chosen)
  const { deploy } = useSending(console, part)
  const { isBusy, run } = useTask()

  async function send(devkit: ConsoleDevkit): Promise<void> {
    await deploy(devkit)
    onClose()
  }
  return (
    <SelectDevkitDialog
      platformName={console.name === 'PS5' ? 'ps5' : 'ps4'}
      onClose={onClose}
      tableHead={
        <>
          <AddressHead />
          <StatusHead />
          <Head style={{ width: 48 }} />
        </>
      }
      dialogFooter={
        chosen && (
          <Button
            fixed
            buttonVariant={ButtonVariant.primary}
            disabled={isOnItsWay}
            isLoading={isBusy}
            onClick={() => run(() => send(chosen))}
          >
            {isInstalled
              ? t('GameInstallation.PS5.confirmDialogRedeployButton')
              : t('GameInstallation.PS5.confirmDialogDeployButton')}
          </Button>
        )
      }
    >
      {usable.map((devkit) => (
        <UsableRow
          key={devkit.address}
          console={console}
          folder={folder}
          devkit={devkit}
          isChosen={devkit === chosen}
          onChoose={() => setAddress(devkit.address)}
        />
      ))}
      {list
        .filter((devkit) => !usable.includes(devkit))
        .map((devkit) => (
          <UnusableRow key={devkit.address} {...devkit} />
        ))}
    </SelectDevkitDialog>
  )
}
