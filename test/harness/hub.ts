/**
 * Starts a complete hub for a test:
 *
 *   const hub = await startTestHub({ platform: 'win32' })
 *   await hub.page.ask(AutostartManagerChannels.set, true)
 *   await hub.restart()
 *
 * It runs in the test's process, without a window and with its own user-data folder. `startBrowserHub` also shows the
 * real page in a browser.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import type { Hub } from '../../main/frame/hub.ts'
import { startHub } from '../../main/start/start.ts'
import { memoryShell } from '../../main/shell/memory/memory-shell.ts'
import type { MemoryShell } from '../../main/shell/memory/memory-shell.ts'
import type { Shell } from '../../main/shell/shell.ts'
import { testPlatform } from '../test-platform.ts'
import { makePageClient } from './page-client.ts'
import type { PageClient } from './page-client.ts'

export interface HubOptions<TestedShell> {
  platform?: NodePlatform
  arch?: string
  env?: Record<string, string>
  args?: string[]
  clock?: Clock
  fetch?: typeof globalThis.fetch
  /** Values that are otherwise fixed when the hub is built, such as URLs. */
  buildVars?: Record<string, string>
  /** The sample studio for the hub. Without one, every request to the backend fails. */
  studio?: { buildVars: Record<string, string> }
  /** A folder with stand-ins for the tools that the hub ships with, such as `makeFakeTool` creates. */
  libsDir?: string
  /** Lets a test prepare the answers to dialogs or change the desktop before the hub starts. */
  prepare?: (shell: TestedShell) => unknown
}
export type TestHubOptions = HubOptions<MemoryShell>

export interface RunningHub<TestedShell, Page> {
  readonly hub: Hub
  readonly shell: TestedShell
  readonly page: Page
  /** The hub keeps all its files next to the system's default folder, in here. */
  readonly folder: string
  /** Quits, and starts again with the same files. */
  restart(changes?: HubOptions<TestedShell>): Promise<void>
  /** Quits and removes the hub's files. */
  stop(): Promise<void>
}
export type TestHub = RunningHub<MemoryShell, PageClient>

const NOWHERE = {
  NIMBREL_BASE_URL: 'http://127.0.0.1:9',
  NIMBREL_WS_URL: 'ws://127.0.0.1:9',
  CORVANE_CDN_URL: 'http://127.0.0.1:9',
  SELF_UPDATE_URL: '',
}

/** Creates the hub's desktop shell and the object with which the test controls the page. */
interface Screen<TestedShell, Page> {
  makeShell(folder: string, args: string[]): TestedShell
  openPage(shell: TestedShell): Page | Promise<Page>
}

export async function runHub<TestedShell extends Shell & { ended: Promise<number> }, Page>(
  { makeShell, openPage }: Screen<TestedShell, Page>,
  options: HubOptions<TestedShell>,
): Promise<RunningHub<TestedShell, Page>> {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'hub-test-'))

  async function start(chosen: HubOptions<TestedShell>) {
    const shell = makeShell(folder, ['hub', ...(chosen.args ?? [])])
    await chosen.prepare?.(shell)
    const hub = await startHub({
      shell,
      machine: {
        platform: chosen.platform ?? testPlatform,
        arch: chosen.arch ?? 'x64',
        env: { PATH: process.env['PATH'], ...chosen.env },
        homeDir: path.join(folder, 'home'),
        clock: chosen.clock ?? systemClock,
        fetch: chosen.fetch ?? globalThis.fetch,
        buildVars: {
          ...NOWHERE,
          ...(chosen.libsDir && { LIBS_DIR: chosen.libsDir }),
          ...chosen.studio?.buildVars,
          ...chosen.buildVars,
        },
        desktopPauseMs: 0,
      },
    })
    return { shell, hub, page: await openPage(shell) }
  }

  let running = await start(options)
  const quit = async () => {
    running.shell.quit()
    await running.shell.ended
    // A hub that quits by itself leaves some clean-up, such as its lock, to the end of its process. But this process
    // continues.
    await running.hub.stop()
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
      running = await start({ ...options, ...changes })
    },
    async stop() {
      await quit()
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    },
  }
}

export const startTestHub = (options: TestHubOptions = {}): Promise<TestHub> =>
  runHub(
    {
      makeShell: (folder, args) => memoryShell({ userData: path.join(folder, 'default'), args }),
      openPage: (shell) => makePageClient(shell.connectPage()),
    },
    options,
  )
