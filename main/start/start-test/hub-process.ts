/** Runs a whole hub in a process of its own, so that a test can kill it. The hub quits when its input ends. */
import os from 'node:os'
import path from 'node:path'

import { hurriedClock } from '../../../test/clock.ts'
import { testPlatform } from '../../../test/test-platform.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { startUpOrder } from '../features.ts'
import { startHub } from '../start.ts'

export interface StartTestOptions {
  folder: string
  speed: number
  /** The process is killed while the feature of this name starts. */
  killedAt?: string
}

const { folder, speed, killedAt } = JSON.parse(process.argv[2]!) as StartTestOptions

const last = startUpOrder.flat().find((feature) => feature.name === killedAt)
if (last) {
  const start = last.start
  last.start = (hub) => {
    setImmediate(() => process.kill(process.pid, 'SIGKILL'))
    return start(hub)
  }
}

const shell = memoryShell({ userData: path.join(folder, 'default') })
void shell.ended.then((status) => {
  const boxes = shell.recorded('messageBox') as { title: string; message: string }[]
  for (const { title, message } of boxes) console.log(`${title}: ${message}`)
  process.exit(status)
})
const hub = await startHub({
  shell,
  machine: {
    platform: testPlatform,
    arch: 'x64',
    env: {},
    homeDir: os.tmpdir(),
    clock: hurriedClock(speed),
    fetch: globalThis.fetch,
    desktopPauseMs: 0,
  },
})
console.log('started')
process.stdin.on('end', hub.quit).resume()
