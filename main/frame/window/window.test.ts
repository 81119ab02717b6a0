import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, expect, test } from 'vitest'

import type { SyncObject } from '../../../shared/bridge/channels.ts'
import { makeChannelSubscriber, makeSyncObjectConsumer } from '../../../shared/bridge/client.ts'
import { AppActionsChannels } from '../../../shared/frame/app-actions.ts'
import { OwnWindowChannels } from '../../../shared/frame/own-window.ts'
import { manualClock } from '../../../test/clock.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub, TestHubOptions } from '../../../test/harness/hub.ts'
import type { ContextMenuEntry } from '../../shell/shell.ts'
import { chooseQuitMessage, easterEggQuitMessages } from './quit-messages.ts'
import { runningWork, uiWrapper } from './window.ts'

let hub: TestHub
const start = async (options?: TestHubOptions) => (hub = await startTestHub(options))
afterEach(() => hub.stop())

const ui = () => hub.hub.use(uiWrapper)
const isVisible = () => ui().window?.state().visible
const settle = () => new Promise(setImmediate)
const read = <Value>(object: SyncObject<Value>) => makeSyncObjectConsumer(hub.shell.connectPage(), object)()

/** Answers the next question with this button. */
const answer = (button: 'Cancel' | 'Quit') => hub.shell.answers.messageBox.push(button === 'Quit' ? 1 : 0)

test('the window appears once its page has loaded, and can be reopened from the tray', async () => {
  await start()
  expect(hub.shell.recorded('createWindow')).toEqual([{ show: false, background: '#333333' }])
  expect(isVisible()).toBe(true)
  expect(read(OwnWindowChannels.nimbrelApplicationTray)).toBe(true)
  for (const entry of [undefined, 'Open']) {
    await hub.page.ask(OwnWindowChannels.hide, null)
    expect(isVisible()).toBe(false)
    hub.shell.clickTray(entry)
    expect(isVisible()).toBe(true)
  }
})

test('on a desktop without a tray the page knows that the window cannot be hidden there', async () => {
  await start({ prepare: ({ abilities }) => (abilities.hasTray = false) })
  expect(read(OwnWindowChannels.nimbrelApplicationTray)).toBe(false)
})

test('a silent start stays hidden until the member opens the hub', async () => {
  await start({ args: ['--silent'] })
  expect(isVisible()).toBe(false)
  await hub.shell.reloadPage()
  expect(isVisible()).toBe(false)
  hub.shell.clickTray()
  expect(isVisible()).toBe(true)
})

test('a window that has closed while the hub keeps running can be reopened from the tray', async () => {
  await start()
  ui().window?.destroy()
  expect(ui().window).toBeNull()
  hub.shell.clickTray('Open')
  await expect.poll(isVisible).toBe(true)
})

test('a crashed page gets a new, visible window that works like the first', async () => {
  await start({ args: ['--silent'] })
  hub.shell.crashPage()
  await settle()
  expect(isVisible()).toBe(true)
  hub.hub.use(runningWork).add(() => true)
  answer('Cancel')
  hub.shell.pressClose()
  await settle()
  expect(hub.shell.recorded('messageBox')).toHaveLength(1)
  await hub.shell.reloadPage()
  expect(isVisible()).toBe(true)
})

test('a page that crashes at every load gets new windows after growing pauses, and then a question', async () => {
  const clock = manualClock()
  await start({ clock })
  const windows = () => hub.shell.recorded('createWindow').length
  const crash = async (pauseMs: number) => {
    const before = windows()
    hub.shell.crashPage()
    await clock.advance(Math.max(0, pauseMs - 1))
    expect(windows()).toBe(pauseMs > 0 ? before : before + 1)
    await clock.advance(1)
    expect(windows()).toBe(before + 1)
  }
  for (const pauseMs of [0, 1000, 3000, 10_000]) await crash(pauseMs)
  hub.shell.answers.messageBox.push(1)
  await crash(0)
  await clock.advance(60_001)
  for (const pauseMs of [0, 1000, 3000, 10_000]) await crash(pauseMs)
  hub.shell.crashPage()
  await clock.advance(2000)
  expect(await hub.shell.ended).toBe(0)
})

test('a quit asks nothing if no install is running', async () => {
  await start()
  hub.shell.pressClose()
  expect(await hub.shell.ended).toBe(0)
  expect(hub.shell.recorded('messageBox')).toEqual([])
  expect(hub.shell.recorded('removeTray')).toHaveLength(1)
})

test.each([
  ['disappears at once, even if the hub needs long to quit', 'member', false],
  ['stays during a shutdown, since Windows immediately ends programs without a window', 'system', true],
] as const)('the window %s', async (_what, cause, isLeft) => {
  await start()
  const stopped = Promise.withResolvers<void>()
  const stopping = new Promise<void>((resolve) => {
    hub.hub.onStop(() => {
      resolve()
      return stopped.promise
    })
  })
  hub.shell.requestQuit(cause)
  await stopping
  expect(isVisible()).toBe(isLeft)
  stopped.resolve()
  expect(await hub.shell.ended).toBe(0)
})

test.each([
  ['the page', () => hub.page.ask(AppActionsChannels.quit, null)],
  ['the close button', async () => hub.shell.pressClose()],
  ['the page closing its window', () => hub.page.ask(OwnWindowChannels.close, null)],
  ['the tray', async () => hub.shell.clickTray('Exit')],
  ['the system’s menu', async () => hub.shell.requestQuit('member')],
])('%s asks before it interrupts an install', async (_who, quit) => {
  await start()
  const finishInstall = hub.hub.use(runningWork).add(() => true)
  answer('Cancel')
  await quit()
  await settle()
  expect(hub.shell.recorded('messageBox')).toEqual([
    {
      type: 'info',
      message: 'If you have any downloads in progress they will be paused. Do you want to exit anyway?',
      buttons: ['Cancel', 'Quit'],
    },
  ])
  expect(hub.hub.isQuitting()).toBe(false)
  expect(hub.shell.recorded('removeTray')).toEqual([])

  answer('Quit')
  void quit()
  expect(await hub.shell.ended).toBe(0)
  finishInstall()
})

test('the question names only the work that would be lost', async () => {
  await start()
  const work = hub.hub.use(runningWork)
  work.add(() => true, 'The upload will be cancelled.')
  work.add(() => false, 'The moon will be gone.')
  answer('Quit')
  hub.shell.pressClose()
  expect(await hub.shell.ended).toBe(0)
  expect(hub.shell.recorded('messageBox')).toMatchObject([
    { message: expect.stringMatching(/^The upload will be cancelled\. If you have/) as string },
  ])
})

test('asking to quit again while the question is open does not open a second one', async () => {
  await start()
  hub.hub.use(runningWork).add(() => true)
  const choice = Promise.withResolvers<number>()
  hub.shell.answers.messageBox.push(choice.promise)
  hub.shell.pressClose()
  hub.shell.pressClose()
  choice.resolve(1)
  expect(await hub.shell.ended).toBe(0)
  expect(hub.shell.recorded('messageBox')).toHaveLength(1)
})

test('each load of the page reports whether this is the member’s first launch', async () => {
  await start()
  const heard: string[] = []
  hub.shell.runInEveryPage((page) => {
    const { events } = makeChannelSubscriber(page, AppActionsChannels.onLaunch)
    events.subscribe('message', (launch) => heard.push(launch))
  })
  // The page reloads, so the reply never arrives.
  void hub.page.ask(AppActionsChannels.relaunch, null)
  await settle()
  await writeFile(path.join(hub.hub.userDataDir, 'log', 'user-tracker.log'), '')
  await hub.shell.reloadPage()
  await settle()
  expect(heard).toEqual(['first_launch', 'launch'])
})

test('the page sizes and moves its own window, and can read its state synchronously', async () => {
  await start()
  const events = hub.page.hear(OwnWindowChannels.onEvent)
  await hub.page.ask(OwnWindowChannels.setMinimumSize, { width: 1000, height: 700 })
  await hub.page.ask(OwnWindowChannels.setSize, { width: 1460, height: 800 })
  await hub.page.ask(OwnWindowChannels.center, null)
  expect(hub.shell.recorded('size')).toEqual([{ width: 1460, height: 800 }])
  expect(hub.shell.recorded('minimumSize')).toEqual([{ width: 1000, height: 700 }])
  await hub.page.ask(OwnWindowChannels.maximize, null)
  await events.until((event) => event === 'maximize')
  expect(read(OwnWindowChannels.state)).toMatchObject({ isMaximized: true, canMaximize: true })
  await hub.page.ask(OwnWindowChannels.unmaximize, null)
  await hub.page.ask(OwnWindowChannels.minimize, null)
  await events.until((event) => event === 'minimize')
  expect(read(OwnWindowChannels.state)).toMatchObject({ isMaximized: false, isMinimized: true })
  expect(events.all).toEqual(['maximize', 'unmaximize', 'minimize'])
})

test('developer tools open only in development', async () => {
  await start()
  expect(hub.shell.recorded('devTools')).toEqual([])
  expect(hub.shell.recorded('contextMenu')).toEqual([])
  await hub.restart({ env: { NIMBREL_DESKTOP_ENABLE_DEV_MODE: 'true' } })
  const [[entry]] = hub.shell.recorded('contextMenu') as [[ContextMenuEntry]]
  expect(entry.label).toBe('Inspect element')
  entry.click({ x: 5, y: 6 })
  expect(hub.shell.recorded('devTools')).toEqual([null, { x: 5, y: 6 }])
})

test('a path is shown in the file manager', async () => {
  await start()
  await hub.page.ask(AppActionsChannels.openPath, '/builds/comet')
  expect(hub.shell.recorded('showInFolder')).toEqual(['/builds/comet'])
})

test('builds can enable jokes, and the first and the last one appear half as often', () => {
  expect(chooseQuitMessage(false, 0.5)).toMatch(/^If you have any downloads/)
  expect(chooseQuitMessage(true, 0)).toBe(easterEggQuitMessages[0])
  expect(chooseQuitMessage(true, 0.5 / (easterEggQuitMessages.length - 1))).toBe(easterEggQuitMessages[1])
  expect(chooseQuitMessage(true, 0.999)).toBe(easterEggQuitMessages.at(-1))
})
