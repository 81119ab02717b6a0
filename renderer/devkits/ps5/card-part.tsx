import type { DevkitPartProps } from '../../installation/installation.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { CardWaits } from '../kit/card-middle.tsx'
import { deploysOf } from '../kit/deploys.ts'
import { ConsoleCard } from '../playstation/console-card.tsx'
import { launchOf, packageOf, titlesOf } from '../playstation/console-polls.ts'
import type { Console } from '../playstation/console.ts'
import { MissingToolAlerts } from '../playstation/missing-tool-alerts.tsx'
import { usePS5Devkits, usePS5Tools } from './devkits.ts'

const { application, installer, launcher, package: packages, prosperoPubCmd, sdk } = PS5Proxy

const ps5: Console = {
  name: 'PS5',
  devicesPath: '/ps5Manager',
  installer,
  launcher,
  stopGame: (target, processId) => application.kill({ target, application: processId }),
  useDevkits: usePS5Devkits,
  useDeploys: deploysOf(installer, ({ appDirectory }) => appDirectory),
  useLaunch: launchOf(launcher),
  usePackage: packageOf(sdk.findPkgFilePathsinAppDir, prosperoPubCmd.imageInfo),
  useTitles: titlesOf({
    installer,
    launcher,
    listInstalled: (target) => packages.list({ target }),
    listRunning: (target) => application.list({ target }),
  }),
  sendsElsewhere: true,
}

/** In the card of a PS5 build that is installed here. */
export function PS5CardPart(part: DevkitPartProps) {
  const tools = usePS5Tools()
  if (tools.phase === 'asking') return <CardWaits />
  if (tools.phase === 'ready') return <ConsoleCard {...part} console={ps5} />
  const { prosperoSDK, prosperoCtrl, prosperoRun, prosperoPub } = tools.missing ?? {}
  return (
    <MissingToolAlerts
      hasSDK={prosperoSDK}
      hasPublishingTools={prosperoPub}
      hasTargetManager={prosperoCtrl && prosperoRun}
      texts={{
        sdk: t('GameInstallation.PS5.NoProsperoAlert'),
        publishingTools: t('GameInstallation.PS5.NoProsperoPublishingToolsAlert'),
        targetManager: t('GameInstallation.PS5.NoProsperoTargetManagerServerAlert'),
      }}
    />
  )
}
