import type { Locator, Page } from 'playwright-core'
import { onTestFinished } from 'vitest'

import { startSampleHub } from '../harness/sample-hub.ts'
import type { SampleHub, SampleHubOptions } from '../harness/sample-hub.ts'

/** Starts a hub on the sample studio, and stops it at the end of the test. */
export async function openSampleDesk(options: SampleHubOptions = {}): Promise<SampleHub> {
  const desk = await startSampleHub(options)
  onTestFinished(desk.stop)
  return desk
}

export const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
/** An entry of an open menu. */
export const entry = (place: Page | Locator, name: string) =>
  place.getByRole('menuitem', { name, exact: true })
/** An option of an open drop-down. */
export const choice = (place: Page | Locator, name: string) =>
  place.getByRole('menuitemradio', { name, exact: true })
export const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
export const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
/** The dialog above all others. */
export const topDialog = (page: Page) => page.getByRole('dialog').last()
