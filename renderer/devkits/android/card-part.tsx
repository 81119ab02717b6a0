import { useState } from 'react'

import { AndroidInstallCommandHelper } from '../../../shared/devkits/android/records.ts'
import { formatBytes } from '../../../shared/text/sizes.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { AndroidProxy } from '../../foundation/proxies/proxies.ts'
import { DeployButton } from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant, Note, Radio, RowActions, TwoLines } from '../../widgets/screen/screen.ts'
import { DevkitBadge } from '../kit/badges.tsx'
import { CardWaits, DeployNotice, NothingListed } from '../kit/card-middle.tsx'
import { deploysOf } from '../kit/deploys.ts'
import { Cell, Row, SelectDevkitDialog } from '../kit/select-devkit-dialog.tsx'
import { useSendBuild } from '../kit/send-build.ts'
import { useAndroidDevices, useAndroidTools } from './devices.ts'
import type { AndroidDevice } from './devices.ts'

const { installer } = AndroidProxy

const useAndroidDeploys = deploysOf(installer, ({ appDirectory }) => appDirectory)

/** Shown in the card of an installed Android build. */
export function AndroidCardPart(part: DevkitPartProps) {
  const { phase } = useAndroidTools()
  if (phase === 'asking') return <CardWaits />
  if (phase === 'ready') return <AndroidCard {...part} />
  return <Note type="warning">{t('InstallationView.android.noSDK')}</Note>
}

function AndroidCard({ installation: { current, gameInfo } }: DevkitPartProps) {
  const appDirectory = current?.folder ?? ''
  const [deploy] = useAndroidDeploys(appDirectory)
  const { data: devices, failure } = useAndroidDevices(true)
  const [isChoosing, setIsChoosing] = useState(false)
  const sendBuild = useSendBuild()

  async function send({ serialNumber }: AndroidDevice): Promise<void> {
    const additionalData = { gameName: gameInfo.game.name }
    const command = { serialNumber, appDirectory, additionalData }
    await sendBuild({ installer, command, isSame: AndroidInstallCommandHelper.equal, target: serialNumber })
  }

  if (deploy) {
    return (
      <DeployNotice isQueued={deploy.isQueued}>
        {t('GameInstallation.Android.deployingNotice', { target: deploy.command.serialNumber })}
      </DeployNotice>
    )
  }
  if (!devices) {
    return failure ? (
      <NothingListed title="The Android devices cannot be listed" failure={failure} />
    ) : (
      <CardWaits />
    )
  }
  if (devices.length === 0) {
    return <Note type="warning">{t('GameInstallation.Android.NoDeviceAlert')}</Note>
  }
  return (
    <>
      <DeployButton onClick={() => setIsChoosing(true)} />
      {isChoosing && (
        <ChooseDeviceDialog devices={devices} onChoose={send} onClose={() => setIsChoosing(false)} />
      )}
    </>
  )
}

interface ChooseDeviceDialogProps {
  devices: readonly AndroidDevice[]
  onChoose(device: AndroidDevice): Promise<void>
  onClose(): void
}

function ChooseDeviceDialog({ devices, onChoose, onClose }: ChooseDeviceDialogProps) {
  const [serialNumber, setSerialNumber] = useState(devices[0]?.serialNumber)
  // If the chosen device disappears, the member has to choose again, so that a build never goes to another device.
  const chosen = devices.find((device) => device.serialNumber === serialNumber)
  const { isBusy, run } = useTask()

  async function send(device: AndroidDevice): Promise<void> {
    await onChoose(device)
    onClose()
  }
  return (
    <SelectDevkitDialog
      title={t('GameInstallation.Android.selectDevice.title')}
      info={null}
      tableHead={null}
      onClose={onClose}
      dialogFooter={
        <>
          <Button
            fixed
            buttonVariant={ButtonVariant.primary}
            disabled={!chosen}
            isLoading={isBusy}
            onClick={() => chosen && run(() => send(chosen))}
          >
            {t('GameInstallation.Android.Deploy')}
          </Button>
          <Button fixed buttonVariant={ButtonVariant.secondary} onClick={onClose}>
            {t('GameInstallation.Android.Cancel')}
          </Button>
        </>
      }
    >
      {devices.map((device) => (
        <DeviceRow
          key={device.serialNumber}
          device={device}
          isChosen={device === chosen}
          onChoose={() => setSerialNumber(device.serialNumber)}
        />
      ))}
    </SelectDevkitDialog>
  )
}

const badges = {
  device: <DevkitBadge isGood>{t('androidManager.connected')}</DevkitBadge>,
  unauthorized: <DevkitBadge>{t('androidManager.unauthorized')}</DevkitBadge>,
  offline: <DevkitBadge>{t('androidManager.offline')}</DevkitBadge>,
}

interface DeviceRowProps {
  device: AndroidDevice
  isChosen: boolean
  onChoose(): void
}

function DeviceRow({ device: { serialNumber, status, info }, isChosen, onChoose }: DeviceRowProps) {
  const space = info?.freeSizeStorage ? formatBytes(info.freeSizeStorage) : '-'
  const facts = `Android ${info?.androidVersion || '-'}, API Level ${info?.apiLevelSDK || '-'}, Available Space ${space}`
  return (
    <Row isChosen={isChosen} onChoose={onChoose}>
      <Cell role="rowheader">
        <TwoLines second={facts}>
          {serialNumber} {badges[status]}
        </TwoLines>
      </Cell>
      <Cell style={{ width: 48 }}>
        <RowActions>
          <Radio name={serialNumber} checked={isChosen} onClick={onChoose} />
        </RowActions>
      </Cell>
    </Row>
  )
}
