import { isRight, left, right } from '../../../shared/core/result.ts'
import { OrbisCtrlPkillUnknownError } from '../../../shared/devkits/ps4/errors.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { PS4Proxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { CardWaits } from '../kit/card-middle.tsx'
import { deploysOf } from '../kit/deploys.ts'
import { ConsoleCard } from '../playstation/console-card.tsx'
import { launchOf, packageOf, titlesOf } from '../playstation/console-polls.ts'
import type { Console } from '../playstation/console.ts'
import { MissingToolAlerts } from '../playstation/missing-tool-alerts.tsx'
import { usePS4Devkits, usePS4Tools } from './devkits.ts'

const { installer, launcher, orbisCtrl, orbisPubCmd, sdk } = PS4Proxy

/** The tool takes no address and stops the game on the default devkit, which may have changed since. */
async function stopGame(address: string, processId: string) {
  const listed = await orbisCtrl.list()
  const isDefault =
    listed && isRight(listed) && listed.right.some((device) => device.default && device.host === address)
  return isDefault ? orbisCtrl.pkill(processId) : left(OrbisCtrlPkillUnknownError.make(null))
}

/** A build can be deployed even if the installed games are unknown. */
async function listInstalled(target: string) {
  const packages = await orbisCtrl.pkgList({ target })
  return packages && isRight(packages) ? packages : right([])
}

const ps4: Console = {
  name: 'PS4',
  devicesPath: '/ps4Manager',
  installer,
  launcher,
  stopGame,
  useDevkits: usePS4Devkits,
  useDeploys: deploysOf(installer, ({ appDirectory }) => appDirectory),
  useLaunch: launchOf(launcher),
  usePackage: packageOf(sdk.findPkgFilePathsinAppDir, orbisPubCmd.imageInfo),
  useTitles: titlesOf({
    installer,
    launcher,
    listInstalled,
    // The tool lists only the running games of the default devkit, which is the one that cards show.
    listRunning: () => orbisCtrl.getAppList(),
  }),
  sendsElsewhere: false,
}

/** Shown in the card of an installed PS4 build. */
export function PS4CardPart(part: DevkitPartProps) {
  const tools = usePS4Tools()
  if (tools.phase === 'asking') return <CardWaits />
  if (tools.phase === 'ready') return <ConsoleCard {...part} console={ps4} />
  const { orbisSDK, orbisCtrl: hasCtrl, orbisRun, orbisPub } = tools.missing ?? {}
  return (
    <MissingToolAlerts
      hasSDK={orbisSDK}
      hasPublishingTools={orbisPub}
      hasTargetManager={hasCtrl && orbisRun}
      texts={{
        sdk: t('GameInstallation.PS5.NoOrbisAlert'),
        publishingTools: t('GameInstallation.PS5.NoOrbisPublishingToolsAlert'),
        targetManager: t('GameInstallation.PS5.NoOrbisTargetManagerServerAlert'),
      }}
    />
  )
}
