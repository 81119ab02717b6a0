/**
 * Measures in a real browser how soon the hub's window is on screen, and how long calls from the page to the main
 * process take.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { chromium } from 'playwright-core'
import { build } from 'vite'

import { makeIpcBridgeEndpointName } from '../../shared/bridge/wire.ts'
import { NimbrelProtocolChannels } from '../../shared/frame/links.ts'
import type { Figure } from '../bench.ts'
import { requireBrowser } from '../browser.ts'

const CALLS = 2000
const root = path.resolve(import.meta.dirname, '../..')

/** Runs in the page. After two frames, everything that was rendered in the first one is on screen. */
const PAINTED = 'new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(() => done(null))))'

/** Measures from the moment when a fresh process starts to load the hub's code. */
async function openHub(folder: string, browser: string) {
  const startedMs = performance.now()
  const [{ startHub }, { thisMachine }, { chromiumShell }] = await Promise.all([
    import('../../main/start/start.ts'),
    import('../../main/frame/this-machine.ts'),
    import('../../main/shell/chromium/chromium-shell.ts'),
  ])
  const shell = chromiumShell({
    pageDir: path.join(root, 'dist/page'),
    browser,
    args: ['hub'],
    paths: { app: root, defaultUserData: path.join(folder, 'default') },
    endProcess: () => {},
  })
  const nowhere = { NIMBREL_BASE_URL: 'http://127.0.0.1:9', SELF_UPDATE_URL: '' }
  const hub = await startHub({ shell, machine: { ...thisMachine(shell), buildVars: nowhere } })
  const browserPage = await chromium.connectOverCDP(await shell.playwrightTransport())
  const page = browserPage.contexts()[0]!.pages()[0]!
  await page.waitForSelector('#root > *', { state: 'attached' })
  await page.evaluate(PAINTED)
  return { hub, page, shell, openedMs: performance.now() - startedMs }
}

/** Runs in the page, so it must not use anything from outside its body. */
async function timeCalls({ name, calls }: { name: string; calls: number }): Promise<number[]> {
  const { hubShell } = globalThis as unknown as {
    hubShell: { invoke(name: string, value: null): Promise<unknown> }
  }
  const times: number[] = []
  for (let call = 0; call < calls; call++) {
    const startedMs = performance.now()
    await hubShell.invoke(name, null)
    times.push(performance.now() - startedMs)
  }
  return times
}

const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!

async function measureShell(): Promise<Figure[]> {
  const browser = requireBrowser()
  if (!browser) throw new Error('The benchmark needs an installed Chromium, Chrome or Edge.')
  await build({ configFile: path.join(root, 'vite.config.ts'), logLevel: 'warn' })
  const folder = await mkdtemp(path.join(os.tmpdir(), 'hub-bench-'))
  const { hub, page, shell, openedMs } = await openHub(folder, browser)
  const name = makeIpcBridgeEndpointName(NimbrelProtocolChannels.getProtocol.name)
  const times = await page.evaluate(timeCalls, { name, calls: CALLS })
  await hub.quit()
  await shell.ended
  await rm(folder, { recursive: true, maxRetries: 5 })
  return [
    { what: 'window on screen after the start', value: openedMs / 1000, unit: 's', atMost: 2.5 },
    { what: 'call from the page to the main process, median', value: median(times), unit: 'ms', atMost: 1 },
  ]
}

export default [measureShell]
