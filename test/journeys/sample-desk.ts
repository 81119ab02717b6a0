import type { Locator, Page } from 'playwright-core'
import { onTestFinished } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { startStudio } from '../../studio/studio.ts'
import { startBrowserHub } from '../harness/browser-hub.ts'
import type { BrowserHubOptions } from '../harness/browser-hub.ts'

/** A hub on the sample studio, at which one member after the other sits down. */
export async function openSampleDesk(options: BrowserHubOptions = {}) {
  const studio = await startStudio()
  fillSampleStudio(studio, { hasBanner: false })
  const running = await startBrowserHub({ studio: { buildVars: studio.hubVars }, ...options })
  onTestFinished(async () => {
    await running.stop()
    await studio.stop()
  })
  async function open(address: string): Promise<void> {
    await running.page.goto(`${PAGE_URL}#${withIds(studio.world, address)}`)
    await running.page.reload()
  }
  return {
    studio,
    running,
    page: running.page,
    open,
    async openAs(name: string, address: string) {
      await signInAs(name, running.hub, studio)
      await open(address)
    },
  }
}

export const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
/** Of an open menu. */
export const entry = (place: Page | Locator, name: string) =>
  place.getByRole('menuitem', { name, exact: true })
/** Of the choices that a closed field opens. */
export const choice = (place: Page | Locator, name: string) =>
  place.getByRole('menuitemradio', { name, exact: true })
export const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
export const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
/** The one that lies over all others. */
export const dialog = (page: Page) => page.getByRole('dialog').last()
