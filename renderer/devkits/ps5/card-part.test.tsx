import { writeFile } from 'node:fs/promises'

import { useState } from 'react'
import { expect, test, vi } from 'vitest'

import { left } from '../../../shared/core/result.ts'
import { THIS_MEMBER } from '../../../test/tools/playstation/console.ts'
import type { SamplePlayStation } from '../../../test/tools/playstation/console.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { changeAppSetting, useConsoleState } from '../../foundation/state/state.ts'
import { InstallationEngineContext } from '../../installation/engine.ts'
import { makeKnown } from '../../installation/samples/make-known.ts'
import { makeStandInEngine } from '../../installation/samples/stand-in-engine.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { RunningBuilds } from '../playstation/running-builds.tsx'
import { eachInTestRoom, room } from '../testing/test-room.tsx'
import { PS5CardPart } from './card-part.tsx'

const [LEFT, RIGHT, WINDOW] = ['192.0.2.40', '192.0.2.41', '192.0.2.42'] as const

eachInTestRoom()

const stateOf = async (address: string) =>
  (await room.ps5.devkits()).find((devkit) => devkit.address === address)!
const change = async (address: string, changes: Partial<SamplePlayStation>) =>
  room.ps5.plug({ ...(await stateOf(address)), ...changes })

/** Shows whether the page knows that the build is running, even without its card. */
const Uninstall = () =>
  [...(useConsoleState().consoleState ?? [])].map(([id, { isRunning }]) => (
    <p key={id}>{isRunning ? 'cannot be removed' : 'can be removed'}</p>
  ))

async function openCard({ files = ['Comet.pkg'], launchArguments = '-log' } = {}) {
  const { studio, open } = await startScreenTest(room.hub)
  const { installation } = makeKnown({ target: 'ps5::x64', state: 'ready' })
  const folder = await room.makeBuild(...files)
  const { engine } = makeStandInEngine()
  engine.studio.fetchLaunchArguments = async () => left('not reachable')
  function Channel() {
    const [hasCard, setHasCard] = useState(true)
    return (
      <InstallationEngineContext value={engine}>
        {hasCard && (
          <PS5CardPart
            installation={{ ...installation, current: { ...installation.current!, folder } }}
            launchArguments={{ text: launchArguments, from: 'track' }}
          />
        )}
        <button type="button" onClick={() => setHasCard(false)}>
          Leave
        </button>
        <RunningBuilds />
        <Uninstall />
      </InstallationEngineContext>
    )
  }
  const page = await open(<Channel />, { as: studio.world.member('Ada Brandt', 'admin') })
  return { ...page, folder }
}

test('a default devkit that a colleague uses can be taken over from the card', async () => {
  await change(LEFT, { holder: 'mina@PAINTING-2' })
  const page = await openCard()
  await page.sees('Default DevKit Not Connected')
  await page.press('Select/Connect Devkit')
  await page.sees('mina@PAINTING-2')
  await page.press('Connect')
  await page.sees(`Target ${LEFT} is connected by another user.`)
  expect(await stateOf(LEFT)).toMatchObject({ holder: 'mina@PAINTING-2' })
  findAll('[role=dialog] button', 'Connect').at(-1)!.click()
  await page.sees('“PS5” default Devkit is connected')
  await page.seesNot('Set as Default')
  await page.find('Deploy')
})

test('a devkit that is off can be powered on from the card', async () => {
  await change(LEFT, { isOff: true })
  const page = await openCard()
  await page.sees('Devkit not powered on')
  await page.press('Power On')
  await page.find('Deploy')
  expect(await stateOf(LEFT)).toMatchObject({ holder: THIS_MEMBER, isOff: false })
})

test('a build can be sent to a devkit other than the default one, and is not started there', async () => {
  await change(WINDOW, { isOff: false })
  const page = await openCard()
  await page.press('Other Devkits ...')
  const rows = () => findAll('[role=dialog] tbody tr')
  await vi.waitFor(() => expect(rows().map(({ textContent }) => textContent)).toHaveLength(3), 60_000)
  expect(rows().map((row) => row.textContent)).toEqual([
    `${LEFT}AvailableDefault`,
    `${WINDOW}Available`,
    `${RIGHT}In use`,
  ])
  rows()[1]!.querySelector<HTMLElement>('input, [role=radio]')!.click()
  await page.press('Deploy now')
  await vi.waitFor(async () => expect((await stateOf(WINDOW)).packages).toHaveLength(1), 60_000)
  expect(await room.ps5.runs()).not.toContainEqual(expect.arrayContaining(['run']))
  expect((await stateOf(LEFT)).packages).toBeUndefined()
})

test('a game starts with the arguments of its card, and counts as running until it ends', async () => {
  const page = await openCard()
  await page.press('Deploy')
  await page.sees('Current build is running')
  await page.sees('cannot be removed')
  const [run] = (await room.ps5.runs()).filter(([tool]) => tool === 'run')
  expect(run).toEqual(['run', `/target:${LEFT}`, '/app', expect.any(String), '-log'])
  await page.press('Leave')
  await page.sees('cannot be removed')
  await change(LEFT, { game: undefined })
  // After every install, the page asks the devkit for its games.
  const empty = { hostName: LEFT, appDirectory: await room.makeBuild(), additionalData: { gameName: '' } }
  await PS5Proxy.installer.enqueue(empty)
  await page.sees('can be removed')
})

test('a build that has just been installed offers no deploy until the devkit has listed it', async () => {
  const page = await openCard()
  await page.find('Deploy')
  const gate = `${await room.makeBuild()}/gate`
  const letInstall = `${await room.makeBuild()}/gate`
  const isInstalling = await room.hold(room.ps5, { command: 'package install', until: letInstall })
  await PS5Proxy.installer.enqueue({
    hostName: LEFT,
    appDirectory: page.folder,
    additionalData: { gameName: 'Comet' },
  })
  await vi.waitFor(() => expect(isInstalling()).toBe(true), 60_000)
  await page.sees(`Deploying ${LEFT}`)
  await room.ps5.order({ command: 'package list', until: gate })
  await writeFile(letInstall, '')
  await page.seesNot(`Deploying ${LEFT}`)
  expect(findAll('button', 'Deploy')).toEqual([])
  await writeFile(gate, '')
  await page.find('Play')
})

test('a game is deployed again before each start if the member has chosen that', async () => {
  const page = await openCard()
  await page.press('Deploy')
  await page.press('Kill Process')
  await page.find('Play')
  await changeAppSetting({ autoRedeployPlaystation: true })
  await page.press('Play')
  await page.sees('Current build is running')
  const done = (await room.ps5.runs()).filter((run) => run.includes('install') || run[0] === 'run')
  expect(done.map(([tool]) => tool)).toEqual(['ctrl', 'run', 'ctrl', 'run'])
  expect(done.at(-1)?.at(-1)).toBe('-log')
})

test('a game whose arguments cannot be read starts without arguments', async () => {
  const page = await openCard({ launchArguments: '' })
  await page.press('Deploy')
  await page.sees('Cannot get default launch arguments, deploy & playing without it')
  await page.sees('Current build is running')
})

test('a click that cannot take effect shows why', async () => {
  const page = await openCard()
  const other = { hostName: LEFT, appDirectory: await room.makeBuild('Other.pkg') }
  const gate = `${other.appDirectory}/gate`
  await room.ps5.order({ command: 'package install', until: gate })
  await PS5Proxy.installer.enqueue({ ...other, additionalData: { gameName: 'Zephyr' } })
  await page.press('Deploy')
  await page.sees('Queued')
  await page.press('Deploy')
  await page.sees(`The build is on its way to ${LEFT} already`)
  await writeFile(gate, '')
  await page.press('Kill Process')

  await page.find('Play')
  await room.ps5.order({ command: 'run', end: 'waits' })
  void PS5Proxy.launcher.launch({ ...other, additionalData: { gameName: 'Zephyr' } })
  await page.press('Play')
  await page.sees(`Zephyr still runs on ${LEFT}. Stop it to play another build.`)
})

test.each([
  [[], 'The build has no .pkg file'],
  [['Comet.pkg', 'Patch.pkg'], 'The build has several .pkg files'],
])('with the files %j the card says: %s', async (files, said) => {
  const page = await openCard({ files })
  await page.sees(said)
})

test('the card shows why a devkit does not answer', async () => {
  for (let times = 0; times < 5; times++)
    await room.ps5.order({ command: 'package list', printError: 'The target is rebooting', end: 1 })
  const page = await openCard()
  await page.sees('ProsperoCtrlPackageListUnknownError')
  await page.press('Show Error')
  await page.sees('The target is rebooting')
})
