/** Draws the icons of the installed hub from its logo. */
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { chromium } from 'playwright-core'
import type { Page } from 'playwright-core'

import { requireBrowser } from '../browser.ts'

const root = path.join(import.meta.dirname, '../..')
const LOGO = path.join(root, 'renderer/widgets/app/frame/kelvo-logo-square.svg')
const ICONS = path.join(root, 'packaging/icons')

const WINDOWS_SIZES = [16, 24, 32, 48, 64, 128, 256]

/** macOS names its icon sizes like this. Some sizes occur twice, for normal and for high-resolution displays. */
const MAC_SIZES = { ic11: 32, ic12: 64, ic07: 128, ic13: 256, ic08: 256, ic14: 512, ic09: 512, ic10: 1024 }

interface Drawing {
  size: number
  /** The share of the picture's width that stays empty on each side. */
  margin: number
}

async function draw(page: Page, logo: string, { size, margin }: Drawing): Promise<Buffer> {
  const address = `data:image/svg+xml;base64,${Buffer.from(logo).toString('base64')}`
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`
    <style>
      body { margin: ${size * margin}px }
      img { display: block; box-sizing: border-box; width: 100%; padding: 7%; border-radius: 22% }
      img { background: linear-gradient(#3f8df5, #2166c7) }
    </style>
    <img src="${address}">`)
  return page.screenshot({ omitBackground: true })
}

/** The ICO format: a list of PNG pictures with their sizes, where 0 means 256. */
function makeWindowsIcon(pictures: readonly { size: number; png: Buffer }[]): Buffer {
  const head = Buffer.alloc(6 + 16 * pictures.length)
  head.writeUInt16LE(1, 2)
  head.writeUInt16LE(pictures.length, 4)
  let start = head.length
  for (const [index, { size, png }] of pictures.entries()) {
    const entry = 6 + 16 * index
    head.writeUInt8(size % 256, entry)
    head.writeUInt8(size % 256, entry + 1)
    head.writeUInt16LE(1, entry + 4)
    head.writeUInt16LE(32, entry + 6)
    head.writeUInt32LE(png.length, entry + 8)
    head.writeUInt32LE(start, entry + 12)
    start += png.length
  }
  return Buffer.concat([head, ...pictures.map(({ png }) => png)])
}

/** The ICNS format: each part begins with a name of four letters and its length. The whole file is such a part, too. */
function makeMacPart(name: string, content: Buffer): Buffer {
  const head = Buffer.alloc(8)
  head.write(name, 'latin1')
  head.writeUInt32BE(head.length + content.length, 4)
  return Buffer.concat([head, content])
}

/** Run this after the logo has changed. */
export async function drawIcons(): Promise<void> {
  const executablePath = requireBrowser()
  if (!executablePath) throw new Error('Drawing the icons needs an installed Chromium, Chrome or Edge.')
  const logo = await readFile(LOGO, 'utf8')
  const browser = await chromium.launch({ executablePath })
  try {
    const page = await browser.newPage()
    const forWindows = []
    for (const size of WINDOWS_SIZES)
      forWindows.push({ size, png: await draw(page, logo, { size, margin: 0 }) })
    const forMac = []
    // Icons in the Dock need a margin.
    for (const [name, size] of Object.entries(MAC_SIZES))
      forMac.push(makeMacPart(name, await draw(page, logo, { size, margin: 0.1 })))

    await mkdir(ICONS, { recursive: true })
    await writeFile(path.join(ICONS, 'icon.ico'), makeWindowsIcon(forWindows))
    await writeFile(path.join(ICONS, 'icon.icns'), makeMacPart('icns', Buffer.concat(forMac)))
    await writeFile(path.join(ICONS, 'icon.png'), await draw(page, logo, { size: 512, margin: 0 }))
  } finally {
    await browser.close()
  }
}
