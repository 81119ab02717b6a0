import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'
import { createServer } from 'vite'

import { PATIENCE_MS } from '../patience.ts'

export type OpenGalleryPage = (name: string, size?: { width: number; height: number }) => Promise<Page>

/** Starts a browser that can open the pages of the gallery. */
export async function startGallery(executablePath: string) {
  const cacheDir = await mkdtemp(path.join(tmpdir(), 'gallery-'))
  const server = await createServer({
    configFile: path.join(import.meta.dirname, '../../vite.config.ts'),
    cacheDir,
    logLevel: 'warn',
    server: { port: 0, host: '127.0.0.1', hmr: false },
    optimizeDeps: { entries: ['gallery/gallery.html'] },
  })
  await server.listen()
  const browser = await chromium.launch({ executablePath, timeout: PATIENCE_MS })
  const root = server.resolvedUrls?.local[0]

  const open: OpenGalleryPage = async (name, size = { width: 1000, height: 700 }) => {
    const page = await browser.newPage({ viewport: size })
    page.setDefaultTimeout(PATIENCE_MS)
    await page.goto(`${root}gallery/gallery.html?page=${encodeURIComponent(name)}&alone`)
    await page.waitForSelector('[data-gallery=ready]')
    return page
  }

  async function stop() {
    await browser.close()
    await server.close()
    await rm(cacheDir, { recursive: true, force: true })
  }

  return { open, stop }
}
