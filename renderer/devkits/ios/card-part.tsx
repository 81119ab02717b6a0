import { useState } from 'react'

import { IosInstallCommandHelper } from '../../../shared/devkits/ios/records.ts'
import type { IosDevice } from '../../../shared/devkits/ios/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { IosManagerProxy } from '../../foundation/proxies/proxies.ts'
import { DeployButton } from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t, tPlain } from '../../texts/texts.ts'
import { Button, ButtonVariant, Note, Radio } from '../../widgets/screen/screen.ts'
import { CardWaits, NothingListed } from '../kit/card-middle.tsx'
import { DeployAbove } from '../kit/deploy-above.tsx'
import { deploysOf } from '../kit/deploys.ts'
import { Cell, Head, Row, SelectDevkitDialog } from '../kit/select-devkit-dialog.tsx'
import { useSendBuild } from '../kit/send-build.ts'
import { labelOfDevice, useIosDevices } from './devices.ts'

const { installer } = IosManagerProxy

const useIosDeploys = deploysOf(installer, ({ appPath }) => appPath)

/** Shown in the card of an installed iOS build. */
export function IosCardPart(part: DevkitPartProps) {
  const [deploy] = useIosDeploys(part.installation.current?.folder ?? '')
  return (
    <DeployAbove
      installer={installer}
      deploy={deploy}
      titleOf={({ deviceName }) => tPlain('GameInstallation.iOS.deployingNotice', { target: deviceName })}
    >
      <NextAct {...part} />
    </DeployAbove>
  )
}

function NextAct({ installation, launchArguments }: DevkitPartProps) {
  const { gameInfo, current } = installation
  const [isChoosing, setIsChoosing] = useState(false)
  const { data: devices, failure } = useIosDevices(true, { once: true })
  // Without a device the card has no button, and must notice by itself when one is attached.
  useIosDevices(isChoosing || !devices?.length ? true : null)
  // Otherwise the dialog would open by itself as soon as a device is attached again.
  if (isChoosing && devices?.length === 0) setIsChoosing(false)
  const sendBuild = useSendBuild()

  async function send(device: IosDevice): Promise<void> {
    const command = {
      deviceName: labelOfDevice(device),
      deviceId: device.deviceId,
      appPath: current?.folder ?? '',
      launchArgument: launchArguments.text,
      deploymentName: current?.build.build_name || gameInfo.game.name,
    }
    await sendBuild({
      installer,
      command,
      isSame: IosInstallCommandHelper.equal,
      target: labelOfDevice(device),
    })
  }

  if (!devices) {
    const unavailable = t('InstallationView.iOS.noSDK')
    return failure ? <NothingListed title={unavailable} failure={failure} /> : <CardWaits />
  }
  if (devices.length === 0) return <Note type="warning">{t('GameInstallation.iOS.NoDeviceAlert')}</Note>
  return (
    <>
      <DeployButton onClick={() => setIsChoosing(true)} />
      {isChoosing && (
        <ChooseDeviceDialog devices={devices} onSend={send} onClose={() => setIsChoosing(false)} />
      )}
    </>
  )
}

interface ChooseDeviceDialogProps {
  devices: readonly IosDevice[]
  onSend(device: IosDevice): Promise<void>
  onClose(): void
}

function ChooseDeviceDialog({ devices, onSend, onClose }: ChooseDeviceDialogProps) {
  const [deviceId, setDeviceId] = useState<string | null>(null)
  const chosen = devices.find((device) => device.deviceId === deviceId)
  const { isBusy, run } = useTask()

  async function send(): Promise<void> {
    if (chosen) await onSend(chosen)
    onClose()
  }
  return (
    <SelectDevkitDialog
      title={t('GameInstallation.iOS.selectDeviceModal.title')}
      info={null}
      onClose={onClose}
      tableHead={
        <>
          <Head style={{ width: 40 }} />
          <Head>{t('InstallationView.iOS.selectionDialog.id')}</Head>
          <Head>{t('InstallationView.iOS.selectionDialog.name')}</Head>
        </>
      }
      dialogFooter={
        chosen && (
          <Button fixed buttonVariant={ButtonVariant.primary} isLoading={isBusy} onClick={() => run(send)}>
            {t('GameInstallation.iOS.Deploy')}
          </Button>
        )
      }
    >
      {devices.map((device) => {
        const choose = () => setDeviceId(device.deviceId)
        return (
          <Row key={device.deviceId} isChosen={device === chosen} onChoose={choose}>
            <Cell>
              <Radio name={labelOfDevice(device)} checked={device === chosen} onClick={choose} />
            </Cell>
            <Cell>
              <code>{device.deviceId}</code>
            </Cell>
            <Cell>{device.name}</Cell>
          </Row>
        )
      })}
    </SelectDevkitDialog>
  )
}
