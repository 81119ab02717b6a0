/**
 * The hub of a long shift. It runs in a separate process, so that its memory is not mixed with that of the browser's
 * driver.
 */
import { readdirSync } from 'node:fs'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

import type { ConnectOverCDPTransport } from 'playwright-core'

import { controlBindings } from '../../../main/build-downloader/stores/control-binding-map.ts'
import { dataDirPaths } from '../../../main/frame/data-folders/data-dir-paths.ts'
import { sessionManager } from '../../../main/frame/session/session.ts'
import { logUnhandledErrors } from '../../../main/frame/this-machine.ts'
import type { SessionWithClientIdDestructured } from '../../../shared/session/session.ts'
import { startHubInBrowser } from '../../../test/harness/browser-hub.ts'
import type { BrowserHubOptions } from '../../../test/harness/browser-hub.ts'
import { keepBuilds } from './kept-builds.ts'
import type { KeptBuild } from './kept-builds.ts'
import { turnedClock } from './turned-clock.ts'

export interface HubTask {
  options: Pick<BrowserHubOptions, 'studio' | 'buildVars' | 'env' | 'libsDir'>
  gameId: string
  kept: readonly KeptBuild[]
}

export type ToHub =
  | { task: HubTask }
  | { id: number; name: keyof Answers; argument: unknown }
  | { cdp: object }
export type FromHub = 'started' | { id: number; reply: unknown } | { cdp: object }

setFlagsFromString('--expose-gc')
const collectGarbage = runInNewContext('gc') as () => void

const tell = (message: FromHub): void => {
  if (process.connected) process.send!(message)
}

async function start({ options, gameId, kept }: HubTask) {
  const clock = turnedClock()
  const running = await startHubInBrowser<ConnectOverCDPTransport>((shell) => shell.playwrightTransport(), {
    ...options,
    clock,
    prepare: (shell) => keepBuilds(shell, gameId, kept),
  })
  const { hub, page: transport } = running
  const { getUserDataBuildDir, getUserDataDir } = hub.use(dataDirPaths)
  transport.onmessage = (cdp) => tell({ cdp })
  const answers = {
    signIn: (session: SessionWithClientIdDestructured) => hub.use(sessionManager).setSession(session),
    turnClock: (ms: number) => clock.turn(ms),
    findFolders: () => ({ builds: getUserDataBuildDir(), own: getUserDataDir() }),
    findInstalled: () =>
      hub
        .use(controlBindings)
        .getAll()
        .map(({ criteria }) => criteria['buildId'] as string),
    weigh() {
      for (let time = 0; time < 3; time++) collectGarbage()
      return {
        mainMB: process.memoryUsage().heapUsed / 1e6,
        timers: process.getActiveResourcesInfo().filter((name) => name === 'Timeout').length,
        files: process.platform === 'linux' ? readdirSync('/proc/self/fd').length : 0,
      }
    },
    stop: () => running.stop(),
  }
  return { answers, transport }
}
type Hub = Awaited<ReturnType<typeof start>>
export type Answers = Hub['answers']

logUnhandledErrors()
process.on('disconnect', () => process.exit())

let hub: Promise<Hub> | undefined
process.on('message', async (message: ToHub) => {
  if ('task' in message) {
    hub = start(message.task)
    await hub
    return tell('started')
  }
  const { answers, transport } = await hub!
  if ('cdp' in message) return transport.send(message.cdp)
  const answer = answers[message.name] as (argument: unknown) => unknown
  tell({ id: message.id, reply: await answer(message.argument) })
})
