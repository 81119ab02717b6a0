/** A complete hub in a separate process. The test that has started it acts as its page. */
import path from 'node:path'

import { startHub } from '../../../main/start/start.ts'
import { logUnhandledErrors } from '../../../main/frame/this-machine.ts'
import { memoryShell } from '../../../main/shell/memory/memory-shell.ts'
import { hurriedClock } from '../../clock.ts'
import { testPlatform } from '../../test-platform.ts'
import { prepareDiskTroubles } from './disk-troubles.ts'
import type { FromHub, HubProcessOptions, ToHub } from './messages.ts'

const { folder, buildVars, env, speed, death } = JSON.parse(process.argv[2]!) as HubProcessOptions
const tell = (message: FromHub): void => {
  if (process.connected) process.send!(message)
}

logUnhandledErrors()
// Ends the hub when its test has ended.
process.on('disconnect', () => process.exit())
const disk = await prepareDiskTroubles()
disk.plan(death)

const shell = memoryShell({ userData: path.join(folder, 'default') })
void shell.ended.then((status) => {
  console.log(JSON.stringify(shell.recorded('messageBox')))
  // On Windows, 1 is the status of a killed process.
  process.exit(status === 1 ? 2 : status)
})
const hub = await startHub({
  shell,
  machine: {
    platform: testPlatform,
    arch: 'x64',
    env: { PATH: process.env['PATH'], ...env },
    homeDir: path.join(folder, 'home'),
    clock: hurriedClock(speed),
    fetch: globalThis.fetch,
    buildVars,
    desktopPauseMs: 0,
  },
})
const page = shell.connectPage()

async function invoke({ id, name, value }: Extract<ToHub, { kind: 'invoke' }>): Promise<void> {
  try {
    tell({ kind: 'reply', id, value: await page.invoke(name, value) })
  } catch (thrown) {
    tell({ kind: 'failure', id, message: String(thrown) })
  }
}

process.on('message', (message: ToHub) => {
  switch (message.kind) {
    case 'invoke':
      return void invoke(message)
    case 'send':
      return page.send(message.name, message.value)
    case 'on':
      return void page.on(message.name, (value) => tell({ kind: 'event', name: message.name, value }))
    case 'die':
      return disk.plan(message.death)
    case 'refuse':
      return disk.refuse(message.refusals)
    case 'quit':
      return void hub.quit()
  }
})
tell({ kind: 'started' })
