import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { parseArgs } from 'node:util'

import { chromium } from 'playwright-core'
import { createServer, type ViteDevServer } from 'vite'

import { untilQuiet } from '../test/harness/use-screen.ts'
import { requireBrowser } from './browser.ts'

const usage = `Shows the hub's icons, colours, type and widgets, without a backend.

  npm run gallery                               opens it in the browser
  npm run gallery -- --picture FILE [options]   saves a picture instead

  --page NAME       the page: kit (default), or the name of any *.gallery.tsx
  --size WxH        the size of the window, 1460x900 by default; a picture always shows the whole page
  --zoom NUMBER     pixels per point, 1 by default
  --part SELECTOR   shows only the first element that matches
`

interface PictureOptions {
  file: string
  width: number
  height: number
  zoom: number
  part?: string
}

function readOptions() {
  const { values } = parseArgs({
    options: {
      picture: { type: 'string' },
      page: { type: 'string', default: 'kit' },
      size: { type: 'string', default: '1460x900' },
      zoom: { type: 'string', default: '1' },
      part: { type: 'string' },
      help: { type: 'boolean' },
    },
  })
  const [width, height] = values.size.split('x').map(Number)
  const zoom = Number(values.zoom)
  if (!width || !height || !zoom)
    throw new Error(`--size and --zoom take numbers: ${values.size}, ${values.zoom}`)
  return { ...values, width, height, zoom }
}

/** Several pictures may be taken at the same time, so each server has its own cache. */
async function serve(cacheDir: string): Promise<ViteDevServer> {
  const server = await createServer({
    configFile: path.join(import.meta.dirname, '../vite.config.ts'),
    cacheDir,
    logLevel: 'warn',
    server: { port: 0, host: '127.0.0.1' },
    optimizeDeps: { entries: ['gallery/gallery.html'] },
  })
  return server.listen()
}

function addressOf(server: ViteDevServer, page: string, isAlone: boolean): string {
  const root = server.resolvedUrls?.local[0]
  if (!root) throw new Error('The server of the gallery has no address.')
  return `${root}gallery/gallery.html?page=${encodeURIComponent(page)}${isAlone ? '&alone' : ''}`
}

async function takePicture(address: string, options: PictureOptions): Promise<void> {
  const { file, width, height, zoom, part } = options
  const executablePath = requireBrowser()
  if (!executablePath) throw new Error('A picture needs an installed Chromium, Chrome or Edge.')
  const browser = await chromium.launch({ executablePath })
  try {
    const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: zoom })
    page.on('console', (message) => {
      if (message.type() === 'error' || message.type() === 'warning') console.error(message.text())
    })
    page.on('pageerror', (error) => console.error(error.message))
    await page.goto(address)
    const result = await page.waitForSelector('[data-gallery]')
    if ((await result.getAttribute('data-gallery')) === 'failed') process.exitCode = 1
    await mkdir(path.dirname(path.resolve(file)), { recursive: true })
    // Cards render only when they are visible, so the window must be as high as the page.
    const wholeHeight = await page.evaluate<number>('document.documentElement.scrollHeight')
    await page.setViewportSize({ width, height: Math.max(height, wholeHeight) })
    await page.evaluate(untilQuiet(200))
    // Without animations, so that the same page always gives the same picture.
    const picture = { path: file, animations: 'disabled' } as const
    await (part
      ? page.locator(part).first().screenshot(picture)
      : page.screenshot({ ...picture, fullPage: true }))
  } finally {
    await browser.close()
  }
}

const options = readOptions()
if (options.help) {
  console.log(usage)
} else if (options.picture) {
  const cacheDir = await mkdtemp(path.join(tmpdir(), 'gallery-'))
  const server = await serve(cacheDir)
  try {
    await takePicture(addressOf(server, options.page, true), { ...options, file: options.picture })
  } finally {
    await server.close()
    await rm(cacheDir, { recursive: true, force: true })
  }
} else {
  const server = await serve(path.join(import.meta.dirname, '../.cache/gallery'))
  console.log(`The gallery is at ${addressOf(server, options.page, false)} until you press Ctrl+C.`)
  server.config.server.open = addressOf(server, options.page, false)
  server.openBrowser()
}
