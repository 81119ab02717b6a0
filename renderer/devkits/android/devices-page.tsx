import { useEffect, useState } from 'react'

import { buildSettings } from '../../../shared/build-settings.ts'
import { formatBytes } from '../../../shared/text/sizes.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import {
  AndroidProxy,
  diagnosticLogProxy,
  electronDialogBridgeProxy,
  selfUpdaterProxy,
} from '../../foundation/proxies/proxies.ts'
import { AndroidIcon } from '../../icons/core/core-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Button,
  ButtonVariant,
  EmptyState,
  ExternalLink,
  FormDialog,
  LoadingState,
  Property,
  StatusDot,
} from '../../widgets/screen/screen.ts'
import { DeviceCard, DeviceCards } from '../kit/device-card.tsx'
import { Listed, OutOfDate } from '../kit/devkit-list.tsx'
import { MissingTools } from '../kit/missing-tools.tsx'
import { useAndroidDevices, useAndroidTools } from './devices.ts'
import type { AndroidDevice } from './devices.ts'

/** The Android tab of the Devices page. */
export function AndroidManagerPage() {
  const { phase } = useAndroidTools()
  if (phase === 'asking') return <LoadingState />
  return phase === 'ready' ? <Devices /> : <PairSDK />
}

/** Lets the member choose the folder of their Android SDK. */
function PairSDK() {
  const desktopAppName = UICustomizationHelper.renderProductLabel(useUICustomization())
  const [folder, setFolder] = useState<string | null>(null)

  async function choose(): Promise<void> {
    const [chosen] =
      (await electronDialogBridgeProxy.showOpenDialogSync({ properties: ['openDirectory'] })) ?? []
    if (chosen) setFolder(chosen)
  }
  return (
    <>
      <MissingTools
        title={t('androidManager.warning.title')}
        message={
          <>
            <span>
              <RichText i18nKey="androidManager.warning.description1" values={{ desktopAppName }} />
            </span>
            <span>
              <RichText
                i18nKey="androidManager.warning.description2"
                components={{ 0: <b />, 2: <br />, 5: <GuideLink /> }}
              />
            </span>
          </>
        }
        action={
          <Button
            buttonVariant={ButtonVariant.primary}
            onClick={() => void choose().catch(reportTo('[devkits] / choose SDK'))}
          >
            {t('androidManager.pairAndroidDevice.button')}
          </Button>
        }
      />
      {folder !== null && <RestartDialog folder={folder} onClose={() => setFolder(null)} />}
    </>
  )
}

const GuideLink = ({ children }: { children?: string }) =>
  buildSettings.links.androidGuide ? (
    <ExternalLink isExternal to={buildSettings.links.androidGuide}>
      {children}
    </ExternalLink>
  ) : (
    children
  )

/** The hub looks for an SDK only when it starts. */
function RestartDialog({ folder, onClose }: { folder: string; onClose(): void }) {
  const { isBusy, run } = useTask()
  const notify = useNotify()

  async function restart(): Promise<void> {
    try {
      await AndroidProxy.adb.addAndroidSDKDir({ path: folder })
    } catch (failure) {
      reportTo('[devkits] / pair SDK')(failure)
      notify.warn('The folder of the Android SDK could not be saved')
      return onClose()
    }
    await selfUpdaterProxy.relaunchApp()
    // Only reached if the hub cannot restart itself, or the member wants it to finish its work first.
    notify.info('Close the hub and open it again to use the Android SDK')
    onClose()
  }
  return (
    <FormDialog
      isQuestion
      tint="warning"
      hasCloseIcon={false}
      title="Warning!"
      action={t('AppComponent.common.restart')}
      isBusy={isBusy}
      onAction={() => run(restart)}
      onClose={onClose}
    >
      {t('androidManager.pairingRestart')}
    </FormDialog>
  )
}

function Devices() {
  const { data: list, ...listing } = useAndroidDevices(true)
  useEffect(() => void diagnosticLogProxy.writeLog('Open AndroidManager Page'), [])
  return (
    <>
      <OutOfDate list={list} {...listing} />
      <Listed devkits={{ list, ...listing }}>{(devices) => <DeviceList devices={devices} />}</Listed>
    </>
  )
}

const DeviceList = ({ devices }: { devices: readonly AndroidDevice[] }) =>
  devices.length === 0 ? (
    <EmptyState
      title={t('androidManager.noDeviceYet')}
      message={t('androidManager.connectAndroidDevice.info')}
    />
  ) : (
    <DeviceCards>
      {devices.map((device) => (
        <AndroidDeviceCard key={device.serialNumber} {...device} />
      ))}
    </DeviceCards>
  )

const dots = { device: 'ok', unauthorized: 'wait', offline: 'off' } as const

const AndroidDeviceCard = ({ serialNumber, status, model, info }: AndroidDevice) => (
  <DeviceCard
    name={serialNumber}
    isHere={status === 'device'}
    line={
      <>
        <span>
          <AndroidIcon size={14} />
          Android {info?.androidVersion || '-'} / API Level {info?.apiLevelSDK || '-'}
        </span>
        <b>{info?.architecture || '-'}</b>
      </>
    }
    facts={
      <>
        <Property name="Status">
          <StatusDot state={dots[status]}>{status === 'device' ? 'online' : status}</StatusDot>
        </Property>
        <Property name="Available Storage">
          {info?.freeSizeStorage ? formatBytes(info.freeSizeStorage) : '-'}
        </Property>
        <Property name="Model">{model || '-'}</Property>
      </>
    }
  />
)
