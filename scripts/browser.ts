/** Finds the browser for scripts and tests. On Debian, installs chromium if there is none. */
import { spawnSync } from 'node:child_process'

import { findBrowser } from '../main/shell/chromium/find-browser.ts'

const isDebianRoot = () =>
  process.platform === 'linux' &&
  process.getuid?.() === 0 &&
  spawnSync('apt-get', ['--version'], { stdio: 'ignore' }).status === 0

function installChromium(): void {
  console.log('Installing chromium …')
  const quietly = { stdio: ['ignore', 'ignore', 'inherit'] as const }
  spawnSync('apt-get', ['update', '-qq'], { stdio: [...quietly.stdio] })
  spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], {
    stdio: [...quietly.stdio],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
}

/** Null if there is no browser and none can be installed. */
export function requireBrowser(): string | null {
  const installed = findBrowser()
  if (installed || !isDebianRoot()) return installed
  installChromium()
  return findBrowser()
}
