/*
 * Checks for each platform that a hub which stops also ends a tool that is still working on a
 * page's question. A fake tool writes its process id to a file and hangs; the test waits for that
 * file, stops the hub and then looks for the process.
 */
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'

import { expect, onTestFinished, test } from 'vitest'

import type { Endpoint } from '../../shared/bridge/channels.ts'
import { channels as android } from '../../shared/devkits/android/channels.ts'
import { iOSChannel } from '../../shared/devkits/ios/channels.ts'
import { nintendoSwitchChannel } from '../../shared/devkits/nintendo-switch/channels.ts'
import { channels as ps4 } from '../../shared/devkits/ps4/channels.ts'
import { channels as ps5 } from '../../shared/devkits/ps5/channels.ts'
import { channels as xbox } from '../../shared/devkits/xbox/channels.ts'
import { startTestHub } from '../../test/harness/hub.ts'
import { openTestRoom } from '../../test/tools/devkits/test-room.ts'

const platforms: [Platform, string, Endpoint<null, unknown>][] = [
  ['android', 'devices', android.adb.listDevices],
  ['ios', 'idevice_id', iOSChannel.common.getListDevkitTarget],
  ['nintendoSwitch', 'list-target', nintendoSwitchChannel.common.getListDevkitTarget],
  ['ps4', 'list', ps4.orbisCtrl.list],
  ['ps5', 'target list', ps5.target.list],
  ['xbox', 'xbconnect', xbox.xbConnect.connectDefault],
]
type Platform = 'android' | 'ios' | 'nintendoSwitch' | 'ps4' | 'ps5' | 'xbox'

test.each(platforms)(
  'a hub that quits takes along a question that hangs: %s',
  async (name, command, question) => {
    const room = await openTestRoom()
    onTestFinished(room.close)
    const pidFile = `${await room.makeBuild()}/pid`
    await room[name].order({ command, pidFile, end: 'hangs' })
    const hub = await startTestHub(room.hub)
    // This question gets no regular answer, and an unhandled rejection would fail the test run.
    hub.page.ask(question, null).catch(() => {})
    // Without this wait the hub could stop before the tool has started, and the test would prove
    // nothing.
    await expect.poll(() => existsSync(pidFile)).toBe(true)
    await hub.stop()
    const pid = Number(await readFile(pidFile, 'utf8'))
    // Signal 0 only tests whether the process exists; ESRCH means it does not.
    expect(() => process.kill(pid, 0)).toThrow('ESRCH')
  },
)
