import type { Locator, Page } from 'playwright-core'
import { onTestFinished } from 'vitest'

import { startSampleHub } from '../harness/sample-hub.ts'
import type { SampleHub, SampleHubOptions } from '../harness/sample-hub.ts'

/** A hub on the sample studio until the test ends. */
export async function openSampleDesk(options: SampleHubOptions = {}): Promise<SampleHub> {
  const desk = await startSampleHub(options)
  onTestFinished(desk.stop)
  return desk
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
export const topDialog = (page: Page) => page.getByRole('dialog').last()
