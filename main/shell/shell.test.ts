import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { createServer, type IncomingHttpHeaders, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page as BrowserPage } from 'playwright-core'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { PageShell } from '../../shared/bridge/page-shell.ts'
import { PATIENCE_MS } from '../../test/patience.ts'
import { type ChromiumShell, chromiumShell } from './chromium/chromium-shell.ts'
import { findBrowser } from './chromium/find-browser.ts'
import { endShell } from './common/lifetime.ts'
import { ShellExit } from './common/shell-exit.ts'
import { type MemoryShell, memoryShell } from './memory/memory-shell.ts'
import type { QuitAnswer, QuitCause } from './shell.ts'

type TestedShell = MemoryShell | ChromiumShell

/** Runs in the page, so it must not use anything from outside its body. `kept` lives as long as the document. */
type PageCode<Result> = (hub: PageShell, kept: Record<string, unknown>) => Result | Promise<Result>

interface Adapter {
  start(args?: string[]): TestedShell
  connect(shell: TestedShell): Promise<<Result>(code: PageCode<Result>) => Promise<Result>>
}

let folder = ''
let started: TestedShell[] = []

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'hub-shell-'))
  await writeFile(join(folder, 'index.html'), '<!doctype html><title>Hub</title><body>Hub</body>')
})

afterEach(async () => {
  await Promise.all(started.map(endShell))
  started = []
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

function remember<Started extends TestedShell>(shell: Started): Started {
  started.push(shell)
  return shell
}

function startMemory(args: string[] = []): MemoryShell {
  return remember(memoryShell({ userData: folder, args }))
}

function startChromium(args: string[] = []): ChromiumShell {
  return remember(
    chromiumShell({
      pageDir: folder,
      args,
      headless: true,
      paths: { defaultUserData: folder },
      endProcess: () => {},
    }),
  )
}

async function attach(shell: ChromiumShell): Promise<BrowserPage> {
  const patience = { timeout: PATIENCE_MS }
  const browser = await chromium.connectOverCDP(await shell.playwrightTransport(), patience)
  const page = browser.contexts()[0]!.pages()[0]!
  page.setDefaultTimeout(PATIENCE_MS)
  return page
}

const memory: Adapter = {
  start: startMemory,
  async connect(shell) {
    const kept: Record<string, unknown> = {}
    const page = (shell as MemoryShell).connectPage()
    return async (code) => code(page, kept)
  },
}

const installedChromium: Adapter = {
  start: startChromium,
  async connect(shell) {
    const page = await attach(shell as ChromiumShell)
    return (code) => page.evaluate(`(${code.toString()})(window.hubShell, (window.kept ??= {}))`)
  },
}

const hasBrowser = findBrowser() !== null

describe.each([
  { name: 'memory', adapter: memory, canRun: true },
  {
    name: hasBrowser ? 'Chromium' : 'Chromium (none is installed)',
    adapter: installedChromium,
    canRun: hasBrowser,
  },
])('the shell in $name', ({ adapter, canRun }) => {
  const check = test.skipIf(!canRun)

  async function openPage(shell: TestedShell) {
    const window = shell.createWindow({ show: true, background: '#333333' })
    await window.load()
    return { window, inPage: await adapter.connect(shell) }
  }

  check('carries calls, their errors and the provided values', async () => {
    const shell = adapter.start()
    shell.channel.provideSync('vars', { product: 'Hub' })
    shell.channel.handle('echo', (value, from) => ({ value, from: from.id }))
    shell.channel.handle('nothing', () => undefined)
    shell.channel.handle('failing', async () => {
      throw new Error('No disk')
    })
    const { window, inPage } = await openPage(shell)

    expect(() => shell.channel.handle('echo', () => 1)).toThrow('echo')
    const seen = await inPage(async (hub) => {
      const failure = (name: string) => hub.invoke(name, null).catch((error: Error) => error.message)
      let missing = ''
      try {
        hub.readSync('missing')
      } catch (error) {
        missing = (error as Error).message
      }
      return {
        echo: await hub.invoke('echo', { text: 'é\u0000', left: undefined, list: [1, null] }),
        nothing: await hub.invoke('nothing', undefined),
        failures: [await failure('failing'), await failure('unknown'), missing],
        vars: hub.readSync('vars'),
      }
    })
    expect(seen).toEqual({
      echo: { value: { text: 'é\u0000', list: [1, null] }, from: window.page.id },
      nothing: null,
      failures: ['No disk', "No handler registered for 'unknown'", "No provider registered for 'missing'"],
      vars: { product: 'Hub' },
    })
  })

  check('delivers pushes in order and before the reply, until the listener unsubscribes', async () => {
    const shell = adapter.start()
    shell.channel.handle('count', (_value, from) => {
      for (let step = 1; step <= 3; step++) from.send('step', step)
    })
    const { inPage } = await openPage(shell)

    const steps = await inPage(async (hub) => {
      const heard: unknown[] = []
      const stop = hub.on('step', (step) => heard.push(step))
      await hub.invoke('count', null)
      stop()
      await hub.invoke('count', null)
      return heard
    })
    expect(steps).toEqual([1, 2, 3])
  })

  check('receives what the page sends, even if another listener throws', async () => {
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
    const shell = adapter.start()
    const heard: unknown[] = []
    shell.channel.on('note', () => {
      throw new Error('Broken listener')
    })
    shell.channel.on('note', (value) => heard.push(value))
    shell.channel.handle('settle', () => {})
    const { inPage } = await openPage(shell)

    await inPage(async (hub) => {
      hub.send('note', { a: 1 })
      await hub.invoke('settle', null)
    })
    expect(heard).toEqual([{ a: 1 }])
    expect(complaint).toHaveBeenCalledOnce()
    complaint.mockRestore()
  })

  check('drops the subscriptions and pending replies of a reloaded page', async () => {
    const shell = adapter.start()
    const slow = Promise.withResolvers<string>()
    const asked = Promise.withResolvers<void>()
    const gone = vi.fn()
    shell.channel.handle('slow', () => {
      asked.resolve()
      return slow.promise
    })
    shell.channel.handle('quick', () => 'quick')
    const { window, inPage } = await openPage(shell)
    window.page.onGone(gone)
    await inPage((hub, kept) => {
      hub.on('news', (value) => (kept.news = value))
      void hub.invoke('slow', null)
    })
    await asked.promise

    await window.load()
    expect(gone).toHaveBeenCalledOnce()
    expect(shell.channel.pages()).toEqual([window.page])
    const inNewPage = await adapter.connect(shell)
    const answer = inNewPage(async (hub, kept) => {
      const first = hub.invoke('quick', null)
      return [await first, kept.news ?? 'no news']
    })
    slow.resolve('slow')
    window.page.send('news', 'late')
    expect(await answer).toEqual(['quick', 'no news'])
  })

  check('asks before it closes, but not before it reloads', async () => {
    const shell = adapter.start()
    const { window } = await openPage(shell)
    const closed = Promise.withResolvers<void>()
    const decide = vi.fn<() => 'close' | 'keep'>(() => 'keep')
    const stop = window.onCloseRequest(decide)
    window.on('closed', closed.resolve)

    await window.load()
    expect(decide).not.toHaveBeenCalled()
    shell.pressClose()
    expect(decide).toHaveBeenCalledOnce()
    expect(shell.channel.pages()).toHaveLength(1)

    stop()
    shell.pressClose()
    await closed.promise
    expect(shell.channel.pages()).toHaveLength(0)
  })

  check('reports a crash, and a new window can replace the old one', async () => {
    const shell = adapter.start()
    shell.channel.handle('quick', () => 'quick')
    const { window } = await openPage(shell)
    const crashed = Promise.withResolvers<void>()
    const gone = vi.fn()
    window.on('crashed', crashed.resolve)
    window.page.onGone(gone)

    shell.crashPage()
    await crashed.promise
    expect(gone).toHaveBeenCalledOnce()
    window.destroy()

    const { inPage } = await openPage(shell)
    expect(await inPage((hub) => hub.invoke('quick', null))).toBe('quick')
  })

  check('lets only one instance run, which gets the arguments of the others', async () => {
    const heard: string[] = []
    const shells = ['a', 'b', 'c', 'd'].map((name) => adapter.start([name]))
    const answers = await Promise.all(
      shells.map((shell) => shell.lockSingleInstance((args) => heard.push(...args))),
    )
    expect(answers.filter(Boolean)).toHaveLength(1)
    const refused = shells.filter((_shell, index) => !answers[index]).flatMap((shell) => shell.args)
    await vi.waitFor(() => expect(heard.toSorted()).toEqual(refused))

    await endShell(shells[answers.indexOf(true)]!)
    expect(await adapter.start().lockSingleInstance(() => {})).toBe(true)
  })

  check('decrypts its secrets after a restart, and rejects changed ones', async () => {
    const secret = Buffer.from('refresh token')
    const sealed = await adapter.start().secrets.protect(secret)
    const restarted = adapter.start()
    expect(Buffer.from(sealed).includes(secret)).toBe(false)
    expect(Buffer.from(await restarted.secrets.unprotect(sealed))).toEqual(secret)

    sealed[sealed.length - 1]! ^= 1
    await expect(restarted.secrets.unprotect(sealed)).rejects.toThrow()
  })

  check('quits once the hub and every window agree, and exits without asking', async () => {
    const shell = adapter.start()
    const { window } = await openPage(shell)
    const asked = Promise.withResolvers<void>()
    const decideQuit = vi.fn<(cause: QuitCause) => QuitAnswer>(() => 'wait')
    const keepOpen = window.onCloseRequest(() => {
      asked.resolve()
      return 'keep'
    })
    shell.onQuitRequest(decideQuit)
    shell.requestQuit('member')
    expect(decideQuit).toHaveBeenCalledExactlyOnceWith('member')
    expect(shell.recorded('quit')).toEqual([])

    decideQuit.mockReturnValue('end')
    shell.quit()
    await asked.promise
    await new Promise(setImmediate)
    expect(shell.channel.pages()).toHaveLength(1)

    keepOpen()
    shell.quit()
    expect(await shell.ended).toBe(0)

    const other = adapter.start()
    expect(() => other.exit(3)).toThrow(ShellExit)
    expect(await other.ended).toBe(3)
  })

  check('answers dialogs as scripted, otherwise as a user who cancels', async () => {
    const shell = adapter.start()
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const { page } = shell.createWindow({ show: false, background: '#333333' })
    shell.answers.messageBox.push(1)
    shell.answers.openDialog.push(['/games'])
    const question = { message: 'Quit?', buttons: ['Cancel', 'Quit'] }
    expect([await shell.messageBox(question), await shell.messageBox(question)]).toEqual([1, 0])
    expect(await shell.openDialog(page, { properties: ['openDirectory'] })).toEqual(['/games'])
    expect(await shell.openDialog(page, {})).toBeUndefined()
    expect(shell.recorded('messageBox')).toEqual([question, question])
    vi.restoreAllMocks()
  })
})

describe.skipIf(!hasBrowser)('a real browser', () => {
  async function openBrowserPage() {
    const shell = startChromium()
    const window = shell.createWindow({ show: true, background: '#333333' })
    await window.load()
    return { shell, window, page: await attach(shell) }
  }

  test('reaches servers on this machine with a Bearer header, and sets the Origin of a socket', async () => {
    const { address, seen, server } = await startServer()
    const { shell, page } = await openBrowserPage()
    await shell.setRequestHeaders([
      { urlPrefix: `ws://${address}/`, set: { Origin: 'https://first.example' } },
    ])
    await shell.setRequestHeaders([{ urlPrefix: `ws://${address}/`, set: { Origin: 'https://hub.example' } }])

    const reply = await page.evaluate(async (host) => {
      const response = await fetch(`http://${host}/games`, { headers: { Authorization: 'Bearer token' } })
      return [response.status, response.headers.get('x-total'), await response.text()]
    }, address)
    expect(reply).toEqual([200, '7', 'games'])
    expect(seen.map(({ method }) => method)).toEqual(['OPTIONS', 'GET'])
    expect(seen[1]?.headers.authorization).toBe('Bearer token')

    const upgrade = once(server, 'upgrade')
    await page.evaluate(`new WebSocket('ws://${address}/events'); null`)
    const [request] = (await upgrade) as [{ headers: IncomingHttpHeaders }]
    expect(request.headers.origin).toBe('https://hub.example')
    server.closeAllConnections()
    server.close()
  })

  test('locks a folder whose path is too long for a socket', async () => {
    const start = () =>
      remember(
        chromiumShell({
          pageDir: folder,
          args: ['second'],
          paths: { defaultUserData: join(folder, 'a long name '.repeat(15)) },
          endProcess: () => {},
        }),
      )
    const heard: string[] = []
    expect(await start().lockSingleInstance((args) => heard.push(...args))).toBe(true)
    expect(await start().lockSingleInstance(() => {})).toBe(false)
    await vi.waitFor(() => expect(heard).toEqual(['second']))
  })

  test('knows the real path of a dropped folder', async () => {
    const { page } = await openBrowserPage()
    await page.evaluate(`
      document.body.style.height = '100vh'
      addEventListener('dragover', (event) => event.preventDefault())
      addEventListener('drop', async (event) => {
        event.preventDefault()
        document.title = await hubShell.pathForFile(event.dataTransfer.files[0])
      })`)
    const devTools = await page.context().newCDPSession(page)
    const data = { items: [], files: [folder], dragOperationsMask: 1 }
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
      await devTools.send('Input.dispatchDragEvent', { type, x: 50, y: 50, data })
    }
    await vi.waitFor(async () => expect(await page.title()).toBe(folder))
  })

  test('exposes nothing of the hub to frames, and never leaves its page', async () => {
    const { address, server } = await startServer()
    const { shell, page } = await openBrowserPage()
    const frame = await page.evaluate(`(async () => {
      const element = document.createElement('iframe')
      element.srcdoc = 'foreign'
      document.body.append(element)
      await new Promise((resolve) => (element.onload = resolve))
      return Object.keys(element.contentWindow).filter((name) => /hub/i.test(name))
    })()`)
    expect(frame).toEqual([])

    await page.evaluate(`open('file:///etc/passwd'); location.href = 'http://${address}/elsewhere'; null`)
    await vi.waitFor(() => expect(shell.recorded('openExternal')).toEqual([`http://${address}/elsewhere`]))
    // The title shows the refused address for a moment.
    await expect.poll(() => page.title()).toBe('Hub')
    const statuses = await page.evaluate(async () => {
      const paths = ['/index.html', '/missing.js', '/..%2f..%2fetc%2fpasswd']
      return Promise.all(paths.map(async (path) => (await fetch(path)).status))
    })
    expect(statuses).toEqual([200, 404, 403])
    server.close()
  })

  test('lets the hub refuse a close that comes from the browser itself', async () => {
    const { window, page } = await openBrowserPage()
    const decide = vi.fn<() => 'close' | 'keep'>(() => 'keep')
    window.onCloseRequest(decide)
    await page.reload()
    expect(decide).not.toHaveBeenCalled()
    const devTools = await page.context().newCDPSession(page)
    await devTools.send('Page.close')
    await vi.waitFor(() => expect(decide).toHaveBeenCalledOnce())
    expect(await page.title()).toBe('Hub')

    decide.mockReturnValue('close')
    const closed = new Promise<void>((resolve) => window.on('closed', resolve))
    await Promise.allSettled([devTools.send('Page.close'), closed])
    await closed
  })

  test('hands the answer of a sign-in page to the hub', async () => {
    const { address, server } = await startServer()
    const { shell, page } = await openBrowserPage()
    const heard = new Promise((resolve) => shell.onOpenUrl(resolve))
    shell.urlScheme.register('hub-test')
    await page.evaluate(`open('http://${address}/login?redirect_uri=hub-test://'); null`)
    expect(await heard).toBe('hub-test://?code=1')
    expect(await page.title()).toBe('Hub')
    server.close()
  })

  test('reports a killed browser as a crash', async () => {
    const { window, page } = await openBrowserPage()
    const crashed = new Promise<void>((resolve) => window.on('crashed', resolve))
    const devTools = await page.context().browser()!.newBrowserCDPSession()
    devTools.send('Browser.crash').catch(() => {})
    await crashed
  })

  test('takes over the lock of a process that was killed', async () => {
    const lock = join(import.meta.dirname, 'chromium/instance-lock.ts')
    const script = `
      const { takeInstanceLock } = await import(${JSON.stringify(lock)})
      await takeInstanceLock({ userData: ${JSON.stringify(folder)}, args: [], onSecondInstance() {} })
      console.log('held')
      setInterval(() => {}, 1000)`
    const holder = spawn(process.execPath, ['--input-type=module', '-e', script], {
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    await once(holder.stdout, 'data')
    expect(await startChromium().lockSingleInstance(() => {})).toBe(false)
    holder.kill('SIGKILL')
    await once(holder, 'exit')

    const racers = Array.from({ length: 4 }, () => startChromium().lockSingleInstance(() => {}))
    expect((await Promise.all(racers)).filter(Boolean)).toHaveLength(1)
  })
})

interface SeenRequest {
  method?: string
  headers: IncomingHttpHeaders
}

/** Answers preflights with a plain 204, without any CORS headers. */
async function startServer(): Promise<{ server: Server; address: string; seen: SeenRequest[] }> {
  const seen: SeenRequest[] = []
  const server = createServer(({ method, headers, url }, response) => {
    seen.push({ method, headers })
    if (url?.startsWith('/login')) return response.writeHead(302, { location: 'hub-test://?code=1' }).end()
    if (method === 'OPTIONS') response.writeHead(204).end()
    else response.writeHead(200, { 'X-Total': '7' }).end('games')
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return { server, address: `127.0.0.1:${(server.address() as AddressInfo).port}`, seen }
}
