/** These tests run without Electron itself: an emitter plays its message channel. */
import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import { stripTypeScriptTypes } from 'node:module'
import { join } from 'node:path'
import { compileFunction } from 'node:vm'
import type { App, AutoUpdater, BrowserWindow, IpcMain, PowerMonitor, Session, WebContents } from 'electron'
import { describe, expect, test, vi } from 'vitest'
import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import { makeQuitGate } from '../../frame/quit-gate.ts'
import { makeMessageDesk } from '../common/message-channel.ts'
import { makeQuitRequests } from '../common/quit-requests.ts'
import { watchGestures } from './gestures.ts'
import { applyHeaderRules } from './header-rules.ts'
import { listenToPages, makePageRegistry } from './page-registry.ts'
import { hearQuits } from './quit-causes.ts'
import { restartArgs } from './restart-args.ts'

type Listener = (event: object, ...values: unknown[]) => unknown

interface Frame {
  parent: object | null
  origin: string
}

const OWN_FRAME: Frame = { parent: null, origin: 'hub://app' }

function startMainProcess() {
  const ipcMain = Object.assign(new EventEmitter(), {
    handlers: new Map<string, Listener>(),
    handle(name: string, handler: Listener) {
      this.handlers.set(name, handler)
    },
  })
  const registry = makePageRegistry()
  const desk = makeMessageDesk(registry.pages)
  listenToPages(ipcMain as unknown as IpcMain, registry, desk)
  return { ipcMain, registry, channel: desk.channel }
}

type MainProcess = ReturnType<typeof startMainProcess>

/** Runs the preload as in the page, with a fake module of Electron. */
function runPreload({ ipcMain }: MainProcess, sender: EventEmitter, senderFrame: Frame): PageShell {
  let exposed: PageShell | undefined
  const ipcRenderer = Object.assign(new EventEmitter(), {
    send: (name: string, ...texts: string[]) => ipcMain.emit(name, { sender, senderFrame }, ...texts),
    sendSync(name: string, ...texts: string[]) {
      const event = { sender, senderFrame, returnValue: undefined }
      ipcMain.emit(name, event, ...texts)
      return event.returnValue
    },
    invoke: async (name: string, ...texts: string[]) =>
      ipcMain.handlers.get(name)?.({ sender, senderFrame }, ...texts),
  })
  const electron = {
    ipcRenderer,
    contextBridge: { exposeInMainWorld: (_name: string, value: PageShell) => (exposed = value) },
    webUtils: { getPathForFile: (file: { path: string }) => file.path },
  }
  sender.removeAllListeners('push').on('push', (name, ...texts) => ipcRenderer.emit(name, {}, ...texts))
  const source = readFileSync(join(import.meta.dirname, 'preload.cts'), 'utf8')
  compileFunction(stripTypeScriptTypes(source), ['require'])(() => electron)
  if (!exposed) throw new Error('The preload exposed nothing')
  return exposed
}

function openWindow({ registry }: MainProcess) {
  const webContents = Object.assign(new EventEmitter(), {
    id: 1,
    isDestroyed: () => false,
    send: (...message: unknown[]) => webContents.emit('push', ...message),
  })
  const page = registry.add({ webContents: webContents as unknown as WebContents } as BrowserWindow)
  return { webContents, page }
}

describe('the message channel of Electron', () => {
  test('carries calls and pushes, and drops the subscriptions of a reloaded page', async () => {
    const main = startMainProcess()
    main.channel.provideSync('vars', { product: 'Hub' })
    main.channel.handle('echo', (value) => ({ value }))
    main.channel.handle('failing', () => {
      throw new Error('No disk')
    })
    const { webContents, page } = openWindow(main)
    const gone = vi.fn()
    const heard = vi.fn()
    page.onGone(gone)

    const hubShell = runPreload(main, webContents, OWN_FRAME)
    expect(hubShell.readSync('vars')).toEqual({ product: 'Hub' })
    expect(await hubShell.invoke('echo', [1])).toEqual({ value: [1] })
    await expect(hubShell.invoke('failing', null)).rejects.toThrow(/^No disk$/)
    expect(await hubShell.pathForFile({ path: '/games' })).toBe('/games')
    hubShell.on('news', heard)
    page.send('news', { step: 1 })
    expect(heard).toHaveBeenCalledExactlyOnceWith({ step: 1 })
    expect(gone).not.toHaveBeenCalled()

    runPreload(main, webContents, OWN_FRAME)
    expect(gone).toHaveBeenCalledOnce()
    webContents.emit('destroyed')
    expect(gone).toHaveBeenCalledTimes(2)
    expect(main.channel.pages()).toEqual([])
  })

  test.each([
    { caller: 'a frame inside the page', frame: { parent: {}, origin: 'hub://app' }, isKnown: true },
    { caller: 'another address', frame: { parent: null, origin: 'https://example.com' }, isKnown: true },
    { caller: 'an unknown window', frame: OWN_FRAME, isKnown: false },
  ])('refuses $caller', async ({ frame, isKnown }) => {
    const main = startMainProcess()
    const handler = vi.fn()
    main.channel.provideSync('vars', { product: 'Hub' })
    main.channel.handle('delete', handler)
    main.channel.on('note', handler)
    const { webContents } = openWindow(main)

    const hubShell = runPreload(main, isKnown ? webContents : new EventEmitter(), frame)
    await expect(hubShell.invoke('delete', null)).rejects.toThrow('own page')
    expect(() => hubShell.readSync('vars')).toThrow('own page')
    hubShell.send('note', null)
    expect(handler).not.toHaveBeenCalled()
  })
})

test('header rules replace existing headers whatever their capitals', () => {
  type Answer = (changed: object) => void
  type Hook = (details: object, answer: Answer) => void
  const hooks: Hook[] = []
  const webRequest = {
    onBeforeSendHeaders: (hook: Hook) => hooks.push(hook),
    onHeadersReceived: (hook: Hook) => hooks.push(hook),
  }
  const rules = [{ urlPrefix: 'wss://events.example/', set: { Origin: 'https://hub.example' } }]
  applyHeaderRules({ webRequest } as unknown as Session, () => rules)
  const [send, receive] = hooks as [Hook, Hook]
  const changed = (hook: Hook, details: object) => {
    const answer = vi.fn<Answer>()
    hook({ initiatorOrigin: 'hub://app', ...details }, answer)
    return answer.mock.calls[0]?.[0]
  }

  const requestHeaders = { origin: 'hub://app', Accept: '*/*' }
  expect(changed(send, { url: 'wss://events.example/1', requestHeaders })).toEqual({
    requestHeaders: { Accept: '*/*', Origin: 'https://hub.example' },
  })
  expect(changed(send, { url: 'wss://other.example/', requestHeaders })).toEqual({ requestHeaders })

  const reply = { url: 'http://127.0.0.1/', responseHeaders: { 'access-control-allow-origin': ['*'] } }
  expect(changed(receive, { ...reply, method: 'OPTIONS' })).toMatchObject({
    statusLine: 'HTTP/1.1 204 No Content',
    responseHeaders: { 'Access-Control-Allow-Origin': ['hub://app'] },
  })
  expect(changed(receive, { ...reply, method: 'GET', initiatorOrigin: 'https://framed.example' })).toEqual({})
})

test('outside links open only for a while after a click', () => {
  const contents = new EventEmitter()
  let now = 0
  const hasJustActed = watchGestures(contents as WebContents, () => now)
  contents.emit('input-event', {}, { type: 'mouseMove' })
  expect(hasJustActed()).toBe(false)
  contents.emit('input-event', {}, { type: 'mouseUp' })
  now = 4999
  expect(hasJustActed()).toBe(true)
  now = 5000
  expect(hasJustActed()).toBe(false)
})

test('a restart by the member shows the window and does not follow the old link again', () => {
  const link = 'kelvo-hub://redirect-page/games/comet?download=true'
  const own = [String.raw`C:\hub\app`, '--verbose']
  expect(restartArgs(['hub.exe', ...own, '--silent', '--squirrel-firstrun', link])).toEqual(own)
})

/**
 * Fakes Electron's order of events when it quits: "before-quit", then "close" for the windows, then the end. The first
 * two can be prevented.
 */
function startElectronApp() {
  const log: string[] = []
  const window = new EventEmitter()
  let isOpen = true
  let isQuitting = false

  function emit(source: EventEmitter, name: string, ...values: unknown[]): boolean {
    let isPrevented = false
    source.emit(name, { preventDefault: () => (isPrevented = true) }, ...values)
    return !isPrevented
  }
  function closeWindow(): void {
    if (isOpen && !emit(window, 'close')) return
    isOpen = false
  }
  const app = Object.assign(new EventEmitter(), {
    whenReady: () => Promise.resolve(),
    quit() {
      // Like Electron, ignores a second call while the windows close.
      if (isQuitting) return
      isQuitting = emit(app, 'before-quit')
      if (isQuitting) closeWindow()
      if (isQuitting && !isOpen) log.push('ended')
      else isQuitting = false
    },
  })
  const autoUpdater = new EventEmitter()
  const powerMonitor = new EventEmitter()
  const { ask, onQuitRequest } = makeQuitRequests()
  hearQuits(
    {
      app: app as unknown as App,
      autoUpdater: autoUpdater as AutoUpdater,
      powerMonitor: powerMonitor as PowerMonitor,
    },
    ask,
  )
  app.emit('browser-window-created', {}, window)
  return {
    app,
    log,
    gate: makeQuitGate({ onQuitRequest, quit: app.quit, relaunch: vi.fn<() => never>() }, systemClock),
    /** Guards the window as the hub's window feature does. */
    guardWindow(gate: ReturnType<typeof makeQuitGate>) {
      window.on('close', (event: { preventDefault(): void }) => {
        if (gate.isQuitting()) return
        event.preventDefault()
        void gate.requestQuit()
      })
    },
    closeWindow,
    endWindowsSession() {
      if (!emit(window, 'query-session-end')) return
      emit(window, 'session-end')
      // Electron then ends the process at once.
      if (!isQuitting) log.push('ended')
    },
    shutDown: () => emit(powerMonitor, 'shutdown'),
    installUpdate() {
      autoUpdater.emit('before-quit-for-update')
      closeWindow()
      if (isOpen) return
      log.push('installer started')
      app.quit()
    },
  }
}

describe('every way to quit Electron passes the quit gate', () => {
  async function start() {
    const electron = startElectronApp()
    const { gate, log } = electron
    electron.guardWindow(gate)
    const answers: boolean[] = []
    gate.guardQuit(async () => {
      log.push('asked')
      return answers.shift() ?? false
    })
    gate.onStop(async () => {
      await new Promise(setImmediate)
      log.push('stopped')
    })
    await Promise.resolve()
    const settle = () => vi.waitFor(() => expect(log).toContain('ended'))
    return { ...electron, answers, settle }
  }

  test.each<[string, (electron: Awaited<ReturnType<typeof start>>) => void]>([
    ['the system’s menu', ({ app }) => app.quit()],
    ['the window', ({ closeWindow }) => closeWindow()],
    ['the hub', ({ gate }) => void gate.requestQuit()],
  ])('%s asks the member first, and a refusal changes nothing', async (_who, quit) => {
    const electron = await start()
    quit(electron)
    await new Promise(setImmediate)
    expect(electron.log).toEqual(['asked'])
    expect(electron.gate.isQuitting()).toBe(false)

    electron.answers.push(true)
    quit(electron)
    await electron.settle()
    expect(electron.log).toEqual(['asked', 'asked', 'stopped', 'ended'])
  })

  test.each<[string, (electron: Awaited<ReturnType<typeof start>>) => void, string[]]>([
    ['a shutdown', ({ shutDown }) => shutDown(), ['stopped', 'ended']],
    ['the end of a Windows session', (electron) => electron.endWindowsSession(), ['stopped', 'ended']],
    ['an update', (electron) => electron.installUpdate(), ['installer started', 'stopped', 'ended']],
  ])('%s quits without asking, but the hub still runs its stop steps', async (_who, quit, expected) => {
    const electron = await start()
    quit(electron)
    await electron.settle()
    expect(electron.log).toEqual(expected)
  })
})
