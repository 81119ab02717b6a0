/** The start of the main process, from nothing to a running hub. */
import path from 'node:path'

import { channelName } from '../../shared/frame/app-vars.ts'
import { makeMainBridge } from '../bridge/bridge.ts'
import type { Shell } from '../shell/shell.ts'
import { AppVarsHelper, makeAppVarsProvider } from './app-vars.ts'
import { startUpOrder } from './features.ts'
import { makeServices } from './hub.ts'
import type { Hub, Machine } from './hub.ts'
import { LibsDirPathHelper } from './tool-paths.ts'

const WINDOW_BACKGROUND = '#0f1420'

export async function startHub({ shell, machine }: { shell: Shell; machine: Machine }): Promise<Hub> {
  const libs = LibsDirPathHelper.createDefault({ appDir: shell.paths.app, ...machine })
  const appVars = AppVarsHelper.generateFromProcess(libs, machine)
  if (!appVars) {
    console.error('AppVars Invalid')
    return shell.exit(1)
  }
  const userDataDir = path.join(path.dirname(shell.paths.defaultUserData), appVars.vars.PRODUCT_NAME)
  shell.configure({ userData: userDataDir, gpu: appVars.vars.DIRECTIVE_ENABLE_HARDWARE_ACCELERATION })
  await shell.ready()

  const bridge = makeMainBridge(shell.channel)
  const hub: Hub = { shell, machine, appVars, libs, bridge, userDataDir, ...makeServices() }
  bridge.declare(channelName.appVars)
  for (const feature of startUpOrder.flat()) feature.channels?.forEach(bridge.declare)
  makeAppVarsProvider(bridge, appVars)

  const window = shell.createWindow({ show: true, background: WINDOW_BACKGROUND })
  const loaded = window.load()
  for (const step of startUpOrder) {
    await Promise.all([step].flat().map((feature) => feature.start(hub)))
  }
  bridge.endDeclarations()
  await loaded
  return hub
}
