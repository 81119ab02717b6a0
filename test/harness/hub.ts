/**
 * Starts a whole hub for a test:
 *
 *   const hub = await startTestHub({ platform: 'win32' })
 *   await hub.page.ask(AutostartManagerChannels.setAutostart, true)
 *   await hub.restart()
 *
 * It runs in the test's own process over a desktop without a screen, in a user-data folder of its own.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import type { Hub } from '../../main/frame/hub.ts'
import { startHub } from '../../main/frame/start.ts'
import { memoryShell } from '../../main/shell/memory/memory-shell.ts'
import type { MemoryShell } from '../../main/shell/memory/memory-shell.ts'
import { makePageClient } from './page-client.ts'
import type { PageClient } from './page-client.ts'

export interface TestHubOptions {
  platform?: NodePlatform
  arch?: string
  env?: Record<string, string>
  args?: string[]
  clock?: Clock
  fetch?: typeof globalThis.fetch
  /** Values that a build would fix, such as addresses. */
  buildVars?: Record<string, string>
  /** The sample studio that the hub talks to. Without one every backend address leads nowhere. */
  studio?: { buildVars: Record<string, string> }
  /** Lets a test answer dialogs or change the desktop before the hub starts. */
  prepare?: (shell: MemoryShell) => void
}

export interface TestHub {
  readonly hub: Hub
  readonly shell: MemoryShell
  readonly page: PageClient
  /** The system's default folder for the hub; everything it keeps lies beside it. */
  readonly folder: string
  /** Quits, and starts again over the same files. */
  restart(changes?: TestHubOptions): Promise<void>
  /** Quits and removes the hub's files. */
  stop(): Promise<void>
}

const NOWHERE = {
  NIMBREL_BASE_URL: 'http://127.0.0.1:9',
  NIMBREL_WS_URL: 'ws://127.0.0.1:9',
  CORVANE_CDN_URL: 'http://127.0.0.1:9',
  SELF_UPDATE_URL: '',
}

async function start(folder: string, options: TestHubOptions) {
  const shell = memoryShell({
    userData: path.join(folder, 'default'),
    args: ['hub', ...(options.args ?? [])],
  })
  options.prepare?.(shell)
  const hub = await startHub({
    shell,
    machine: {
      platform: options.platform ?? 'linux',
      arch: options.arch ?? 'x64',
      env: { PATH: process.env['PATH'], ...options.env },
      homeDir: path.join(folder, 'home'),
      clock: options.clock ?? systemClock,
      fetch: options.fetch ?? globalThis.fetch,
      buildVars: { ...NOWHERE, ...options.studio?.buildVars, ...options.buildVars },
      desktopPauseMs: 0,
    },
  })
  return { shell, hub, page: makePageClient(shell.connectPage()) }
}

export async function startTestHub(options: TestHubOptions = {}): Promise<TestHub> {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'hub-test-'))
  let running = await start(folder, options)
  const quit = async () => {
    running.shell.quit()
    await running.shell.ended
  }
  return {
    folder,
    get hub() {
      return running.hub
    },
    get shell() {
      return running.shell
    },
    get page() {
      return running.page
    },
    async restart(changes = {}) {
      await quit()
      running = await start(folder, { ...options, ...changes })
    },
    async stop() {
      await quit()
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    },
  }
}
