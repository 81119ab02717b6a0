/** A browser for machines that have none: Debian's chromium, where it may be installed. */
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

/** Null when there is no browser and none may be installed. */
export function requireBrowser(): string | null {
  const installed = findBrowser()
  if (installed || !isDebianRoot()) return installed
  installChromium()
  return findBrowser()
}
