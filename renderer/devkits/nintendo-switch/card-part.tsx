import { useState } from 'react'

import { NintendoSwitchInstallCommandHelper } from '../../../shared/devkits/nintendo-switch/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { NintendoSwitchManagerProxy } from '../../foundation/proxies/proxies.ts'
import { DeployButton } from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Note } from '../../widgets/screen/screen.ts'
import { AddDevkitStep } from '../kit/add-devkit-step.tsx'
import { CardWaits, NothingListed, NextStep, OtherDevkitsButton } from '../kit/card-middle.tsx'
import { DeployAbove } from '../kit/deploy-above.tsx'
import { deploysOf } from '../kit/deploys.ts'
import { useLaunchArguments } from '../kit/launch-arguments.ts'
import { useSendBuild } from '../kit/send-build.ts'
import {
  NintendoSwitchDefaultDevkitDialog,
  NintendoSwitchOtherDevkitsDialog,
} from './choose-devkit-dialogs.tsx'
import { useSwitchDevkits } from './devkits.ts'

const { installer } = NintendoSwitchManagerProxy

const useSwitchDeploys = deploysOf(installer, ({ appPath }) => appPath)

/** Shown in the card of an installed Switch build. */
export function SwitchCardPart(part: DevkitPartProps) {
  const [deploy] = useSwitchDeploys(part.installation.current?.folder ?? '')
  return (
    <DeployAbove
      installer={installer}
      deploy={deploy}
      titleOf={({ ipAddress }) => t('GameInstallation.NintendoSwitch.deployingNotice', { target: ipAddress })}
    >
      <NextAct {...part} />
    </DeployAbove>
  )
}

function NextAct(part: DevkitPartProps) {
  const { gameInfo, current } = part.installation
  const [dialog, setDialog] = useState<'connect' | 'elsewhere' | null>(null)
  const devkits = useSwitchDevkits({ isPolled: dialog !== null })
  const { list, failure } = devkits
  // Otherwise the dialog would open by itself as soon as a devkit is registered again.
  if (dialog !== null && list?.length === 0) setDialog(null)
  const { isBusy, run } = useTask()
  const findLaunchArguments = useLaunchArguments(part)
  const sendBuild = useSendBuild()

  async function send(ipAddress: string): Promise<void> {
    const launchArgument = await findLaunchArguments(
      'Cannot get default launch arguments, deploying without it',
    )
    const command = {
      ipAddress,
      appPath: current?.folder ?? '',
      launchArgument,
      deploymentName: current?.build.build_name || gameInfo.game.name,
    }
    const isSame = NintendoSwitchInstallCommandHelper.equal
    await sendBuild({ installer, command, isSame, target: ipAddress })
  }

  const noSDK = t('InstallationView.nintendoSwitch.noSDK')
  if (list === null) return <Note type="warning">{noSDK}</Note>
  if (!list) return failure ? <NothingListed title={noSDK} failure={failure} /> : <CardWaits />
  if (list.length === 0) {
    return (
      <AddDevkitStep
        warning={t('GameInstallation.NintendoSwitch.NoDevkitAlert')}
        devicesPath="/nintendoSwitchManager"
        gameId={gameInfo.game.id}
      />
    )
  }

  const others = list.length > 1 && <OtherDevkitsButton onClick={() => setDialog('elsewhere')} />
  const chosen = list.find(({ isDefault }) => isDefault)
  return (
    <>
      {chosen?.connection === 'connected' ? (
        <DeployButton
          isBusy={isBusy}
          ctaButtonTips={others}
          onClick={() => run(() => send(chosen.address))}
        />
      ) : (
        <NextStep
          warning={t('GameInstallation.NintendoSwitch.DefaultDevkitNotConnectedAlert')}
          action={t('GameInstallation.NintendoSwitch.selectDevkit')}
          onClick={() => setDialog('connect')}
        >
          {others}
        </NextStep>
      )}
      {dialog === 'connect' && (
        <NintendoSwitchDefaultDevkitDialog devkits={devkits} onClose={() => setDialog(null)} />
      )}
      {dialog === 'elsewhere' && (
        <NintendoSwitchOtherDevkitsDialog devkits={devkits} onSend={send} onClose={() => setDialog(null)} />
      )}
    </>
  )
}
