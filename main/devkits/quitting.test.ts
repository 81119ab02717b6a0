/*
 * Covers what a quitting hub does with work in progress. Tools that hang are ended, a change on a
 * devkit that has already begun is finished, and deploys under way are reported as losses until
 * they have arrived. The tests steer fake tools through files: a pid file shows that a tool runs,
 * and a tool that is held goes on once its gate file exists.
 */
import { existsSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'

import { expect, onTestFinished, test } from 'vitest'

import { channels as android } from '../../shared/devkits/android/channels.ts'
import { iOSChannel } from '../../shared/devkits/ios/channels.ts'
import { nintendoSwitchChannel } from '../../shared/devkits/nintendo-switch/channels.ts'
import { channels as ps4 } from '../../shared/devkits/ps4/channels.ts'
import { channels as ps5 } from '../../shared/devkits/ps5/channels.ts'
import { channels as xbox } from '../../shared/devkits/xbox/channels.ts'
import { manualClock } from '../../test/clock.ts'
import { startTestHub } from '../../test/harness/hub.ts'
import type { PageClient } from '../../test/harness/page-client.ts'
import { openTestRoom } from '../../test/tools/devkits/test-room.ts'
import { SAMPLE_XBOXES } from '../../test/tools/xbox/place-game-dk.ts'
import { runningWork } from '../frame/window/window.ts'

const { common } = nintendoSwitchChannel
/**
 * Lies in a range reserved for documentation, so it belongs to no real devkit.
 */
const SOMEWHERE = '192.0.2.41'

type Platform = 'android' | 'ios' | 'nintendoSwitch' | 'ps4' | 'ps5' | 'xbox'

/**
 * Each row holds the platform, the tool command that hangs and the page request that leads to it.
 * Both Xbox rows hang the same command, once for reading the default and once for setting it.
 */
const requests: [Platform, string, (page: PageClient) => Promise<unknown>][] = [
  ['android', 'devices', (page) => page.ask(android.adb.listDevices, null)],
  ['ios', 'idevice_id', (page) => page.ask(iOSChannel.common.getListDevkitTarget, null)],
  ['nintendoSwitch', 'list-target', (page) => page.ask(common.getListDevkitTarget, null)],
  ['nintendoSwitch', 'register', (page) => page.ask(common.registerDevkit, SOMEWHERE)],
  ['ps4', 'list', (page) => page.ask(ps4.orbisCtrl.list, null)],
  ['ps4', 'add', (page) => page.ask(ps4.orbisCtrl.add, [SOMEWHERE])],
  ['ps5', 'target list', (page) => page.ask(ps5.target.list, null)],
  ['ps5', 'target add', (page) => page.ask(ps5.target.add, [SOMEWHERE])],
  ['xbox', 'xbconnect', (page) => page.ask(xbox.xbConnect.connectDefault, null)],
  ['xbox', 'xbconnect', (page) => page.ask(xbox.xbConnect.setDefault, { address: SOMEWHERE })],
]

test.each(requests)('a quitting hub ends a tool that hangs: %s, %s', async (name, command, request) => {
  const room = await openTestRoom()
  onTestFinished(room.close)
  const pidFile = `${await room.makeBuild()}/pid`
  await room[name].order({ command, pidFile, end: 'hangs' })
  const hub = await startTestHub(room.hub)
  // The hub stops before the tool can answer, so a rejection is expected and must not surface as
  // unhandled.
  request(hub.page).catch(() => {})
  await expect.poll(() => existsSync(pidFile)).toBe(true)
  await hub.stop()
  const pid = Number(await readFile(pidFile, 'utf8'))
  expect(() => process.kill(pid, 0)).toThrow('ESRCH')
})

test('a change on a devkit that was requested right before the quit is still finished', async () => {
  const room = await openTestRoom()
  onTestFinished(room.close)
  const gate = `${await room.makeBuild()}/gate`
  const isHeld = await room.hold(room.ps5, { command: 'target set-default', until: gate })
  // The test does not move this clock, so no time limit measured on it can run out while the
  // command is held.
  const hub = await startTestHub({ ...room.hub, clock: manualClock() })
  hub.page.ask(ps5.target.setDefault, SOMEWHERE).catch(() => {})
  await expect.poll(isHeld).toBe(true)
  // Not awaited yet: the command waits for the gate, which is written only on the next line.
  // Awaiting here would keep the change from finishing in the ordinary way.
  const stopped = hub.stop()
  await writeFile(gate, '')
  await stopped
  // Reads the fake devkits themselves, since the page's answer may be lost in the quit.
  expect((await room.ps5.devkits()).find(({ isDefault }) => isDefault)?.address).toBe(SOMEWHERE)
})

test('a quit that would end deploys asks with one sentence for all platforms, until they have arrived', async () => {
  const room = await openTestRoom()
  onTestFinished(room.close)
  const gate = `${await room.makeBuild()}/gate`
  const hub = await startTestHub(room.hub)
  onTestFinished(hub.stop)
  const { ask } = hub.page
  const work = hub.hub.use(runningWork)
  expect(work.isAnyRunning()).toBe(false)

  // Both installs stop after three files and wait for the same gate, so one write releases them
  // together.
  const areHeld = [
    await room.hold(room.ps5, { command: 'package install', afterFiles: 3, until: gate }),
    await room.hold(room.xbox, { command: 'install', afterFiles: 3, until: gate }),
  ]
  await ask(ps5.installer.enqueue, {
    hostName: '192.0.2.40',
    appDirectory: await room.makeBuild('Comet.pkg'),
    additionalData: { gameName: 'Comet' },
  })
  await ask(xbox.xboxInstaller.enqueueInstallation, {
    deviceAddress: SAMPLE_XBOXES[0]!.address,
    appDirectory: await room.makeBuild('Comet.xvc'),
    versionLower: false,
    packageFullName: '',
  })
  // Both deploys must be under way before the losses are listed; with just one, the single
  // sentence below would prove nothing about merging.
  await expect.poll(() => areHeld.every((isHeld) => isHeld())).toBe(true)
  // Two platforms are busy, yet the list has one entry.
  expect(work.listLosses()).toEqual(['Builds on their way to devkits will not arrive.'])
  await writeFile(gate, '')
  // Deploys that have arrived no longer count as running work, so a quit has nothing left to ask
  // about.
  await expect.poll(work.isAnyRunning).toBe(false)
})
