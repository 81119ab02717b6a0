/** Runs the downloaded installer, which replaces the hub once it has ended. */
import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import type { AppVars } from '../../../shared/frame/app-vars.ts'
import type { SelfUpdaterPaths } from './paths.ts'
import { readVariable } from '../read-variable.ts'
import { startDetached, startScript } from './start-detached.ts'

const LAUNCHER_PATIENCE_S = 600

/**
 * Installs without a window and starts the new hub hidden. The paths come as arguments, since a path in the script
 * could mean something special to the command shell. "ping" waits for a second, because "timeout" fails without a
 * keyboard. Labels work only with the line ends of Windows.
 */
const SILENT_INSTALL = [
  '@echo off',
  '"%~1" --silent',
  'set /a seconds=0',
  ':wait',
  'if exist "%~2" goto start',
  `if %seconds% geq ${LAUNCHER_PATIENCE_S} exit /b 1`,
  'set /a seconds+=1',
  '"%SystemRoot%\\System32\\ping.exe" -n 2 127.0.0.1 >nul',
  'goto wait',
  ':start',
  'start "" "%~2" --silent',
  '',
].join('\r\n')

export interface WindowsInstall {
  paths: SelfUpdaterPaths
  env: Record<string, string | undefined>
  appVars: AppVars
  isWindowVisible: boolean
}

function findLauncher({ env, appVars: { vars } }: WindowsInstall): string {
  const localAppData = readVariable(env, 'LocalAppData')
  if (!localAppData) throw new Error('The environment variable LocalAppData is not set')
  return path.join(localAppData, vars.APP_ID, `${vars.PRODUCT_NAME}.exe`)
}

/** Resolves once the installer, or the script that runs it, has started. */
export async function startWindowsInstaller(install: WindowsInstall): Promise<void> {
  const { env, isWindowVisible, paths } = install
  const launcher = findLauncher(install)
  if (isWindowVisible) return startDetached(paths.installer, [], { env })

  await writeFile(paths.silentInstallScript, SILENT_INSTALL)
  await startScript(paths.silentInstallScript, [paths.installer, launcher], env)
}
