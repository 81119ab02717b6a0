import { mkdirSync } from 'node:fs'
import path from 'node:path'

import { app } from 'electron'
import type { ConfigureOptions } from '../shell.ts'

export function configure({ userData, appId, logs, gpu, verbose }: ConfigureOptions): void {
  if (userData) {
    // Electron rejects a folder that does not exist. The folder holds logs and builds, so other users get no access.
    mkdirSync(userData, { recursive: true, mode: 0o700 })
    app.setPath('userData', userData)
    // A link starts the hub in any folder, such as the one with downloads. Windows would look for the system's tools
    // there first, and could not delete the folder while the hub runs.
    process.chdir(path.dirname(userData))
  }
  if (logs) app.setAppLogsPath(logs)
  if (appId && process.platform === 'win32') app.setAppUserModelId(appId)
  if (verbose) logVerbosely(verbose)
  if (gpu === false) turnGpuOff()
}

function logVerbosely({ file, level }: { file: string; level: number }): void {
  app.commandLine.appendSwitch('enable-logging', 'file')
  app.commandLine.appendSwitch('log-file', file)
  app.commandLine.appendSwitch('log-level', String(level))
  app.commandLine.appendSwitch('v', String(level))
}

function turnGpuOff(): void {
  // Being too late is no reason to fail: the window only uses more power.
  if (app.isReady()) return console.error('The GPU stays on: it can be turned off only at the very start')
  app.disableHardwareAcceleration()
  app.commandLine.appendSwitch('disable-gpu')
  app.commandLine.appendSwitch('disable-software-rasterizer')
}
