/** The start of the main process, from nothing to a running hub. */
import path from 'node:path'

import { isErrorRecord } from '../../shared/core/errors.ts'
import { makeMainBridge } from '../bridge/bridge.ts'
import { ShellExit } from '../shell/common/shell-exit.ts'
import type { Shell } from '../shell/shell.ts'
import { AppVarsHelper } from '../frame/app-vars.ts'
import { parseOptions, tryRunCLI } from '../frame/command-line-verbs.ts'
import { fatalErrors, MainApplicationErrorHandler } from '../frame/fatal-errors.ts'
import type { FatalErrorHandler } from '../frame/fatal-errors.ts'
import { startUpOrder } from './features.ts'
import { logPlace } from '../frame/logs/log-place.ts'
import { makeServices } from '../frame/hub.ts'
import type { Feature, Hub, Machine } from '../frame/hub.ts'
import { keepLogsShort, makeTimeString, openScopedLog } from '../frame/logs/logs.ts'
import { makeQuitGate } from '../frame/quit-gate.ts'
import { LibsDirPathHelper } from '../frame/tool-paths.ts'

export async function startHub({ shell, machine }: { shell: Shell; machine: Machine }): Promise<Hub> {
  const libs = LibsDirPathHelper.createDefault({ appDir: shell.paths.app, ...machine })
  const appVars = AppVarsHelper.generateFromProcess(libs, machine)
  if (!appVars) {
    console.error('AppVars Invalid')
    return shell.exit(1)
  }
  const fatal = MainApplicationErrorHandler.make(shell, appVars.vars.PRODUCT_NAME)
  try {
    return await startMainProcess({ shell, machine, libs, appVars, fatal })
  } catch (thrown) {
    if (thrown instanceof ShellExit) throw thrown
    return fatal.killAppByUnexpectedError(thrown)
  }
}

interface StartParts extends Pick<Hub, 'appVars' | 'libs' | 'machine' | 'shell'> {
  fatal: FatalErrorHandler
}

async function startMainProcess({ shell, machine, libs, appVars, fatal }: StartParts): Promise<Hub> {
  const { vars } = appVars
  const userDataDir = path.join(path.dirname(shell.paths.defaultUserData), vars.PRODUCT_NAME)
  const logFolder = path.join(userDataDir, 'log')
  const startTime = makeTimeString(machine.clock.now())
  const level = vars.DIRECTIVE_ENABLE_VERBOSE_LOGGING
  // This must come before the first await, because the shell ignores it once it is ready.
  shell.configure({
    userData: userDataDir,
    logs: logFolder,
    gpu: vars.DIRECTIVE_ENABLE_HARDWARE_ACCELERATION,
    ...(machine.platform === 'win32' && { appId: vars.APP_ID }),
    ...(level && { verbose: { level, file: path.join(logFolder, `${shell.kind}_${startTime}.log`) } }),
  })

  const options = parseOptions(shell.args)
  if (await tryRunCLI({ shell, machine, appVars, options, logFolder })) {
    return shell.exit(0)
  }

  openScopedLog({
    folder: logFolder,
    clock: machine.clock,
    showSignedUrls: vars.DIRECTIVE_DISABLE_SIGNED_URL_REDACTION_ON_LOG,
  })
  const stopClearing = keepLogsShort(logFolder, machine.clock)

  const hub: Hub = {
    shell,
    machine,
    appVars,
    libs,
    bridge: makeMainBridge(shell.channel),
    userDataDir,
    ...makeServices(),
    ...makeQuitGate(shell, machine.clock),
  }
  hub.onStop(stopClearing)
  hub.provide(logPlace, { folder: logFolder, startTime })
  hub.provide(fatalErrors, fatal)
  await appReadiness(hub, startUpOrder)
  return hub
}

/** Starts the features in their order. If one returns an error record, the process ends. */
async function appReadiness(hub: Hub, order: typeof startUpOrder): Promise<void> {
  for (const feature of order.flat()) feature.channels?.forEach(hub.bridge.declare)
  for (const step of order) {
    const replies = await Promise.all([step].flat().map((feature: Feature) => feature.start(hub)))
    const failure = replies.find(isErrorRecord)
    if (failure) await hub.use(fatalErrors).killAppByErrorType(failure)
  }
  hub.bridge.endDeclarations()
}
