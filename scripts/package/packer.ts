/** Installs the packer's own packages. Running or testing the hub does not need them. */
import { execFile } from 'node:child_process'
import { stat } from 'node:fs/promises'
import path from 'node:path'
import { promisify } from 'node:util'

import { packagingDir } from './configuration.ts'

const isWindows = process.platform === 'win32'
const changedMs = (name: string) =>
  stat(path.join(packagingDir, name)).then(
    ({ mtimeMs }) => mtimeMs,
    () => 0,
  )

export async function installPacker(): Promise<void> {
  const installedMs = await changedMs('node_modules/.package-lock.json')
  if (installedMs >= (await changedMs('package-lock.json'))) return
  const options = ['--no-fund', '--no-audit', '--prefer-offline', '--fetch-retries=1', '--loglevel=error']
  await promisify(execFile)(isWindows ? 'npm.cmd' : 'npm', ['ci', ...options], {
    cwd: packagingDir,
    shell: isWindows,
  })
}
