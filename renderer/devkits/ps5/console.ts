import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { deploysOf } from '../kit/deploys.ts'
import { launchOf, packageOf, titlesOf } from '../playstation/console-polls.ts'
import type { Console } from '../playstation/console.ts'
import { usePS5Devkits } from './devkits.ts'

const { application, installer, launcher, package: packages, prosperoPubCmd, sdk } = PS5Proxy

export const usePS5Deploys = deploysOf(installer, ({ appDirectory }) => appDirectory)

export const ps5Console: Console = {
  name: 'PS5',
  devicesPath: '/ps5Manager',
  installer,
  launcher,
  stopGame: (target, processId) => application.kill({ target, application: processId }),
  useDevkits: usePS5Devkits,
  useDeploys: usePS5Deploys,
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
