import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { signInWithBrowser } from '../harness/sign-in.ts'
import { button, entry, link, openSampleDesk } from './sample-desk.ts'

/** Records the analytics events that the page sends from its next load on, without sending them to the internet. */
async function hearAnalytics(page: Page): Promise<(string | null)[]> {
  const heard: (string | null)[] = []
  await page.exposeFunction('hearAnalytics', (form: string) => {
    const event = new URLSearchParams(form)
    heard.push(event.get('ep.click_data') || event.get('en'))
  })
  await page.addInitScript(`
    const { fetch } = window
    window.fetch = async (url, options) => {
      if (!String(url).startsWith('https://www.google-analytics.com/')) return fetch(url, options)
      await hearAnalytics(String(options.body))
      return new Response(null, { status: 204 })
    }
  `)
  return heard
}

test.runIf(hasBrowser)('a launch, a sign-in and presses are reported to the analytics service', async () => {
  const { page, open } = await openSampleDesk({ env: { NIMBREL_GOOGLE_TRACKING_ID: 'G-1' } })
  const heard = await hearAnalytics(page)
  await page.reload()
  await expect.poll(() => heard).toContain('first_launch')

  await signInWithBrowser(page, 'Ada Brandt')
  await button(page, 'Comet').click()
  await link(page, 'My builds').click()
  await expect.poll(() => heard).toEqual(expect.arrayContaining(['Login', 'page_view', 'my_builds']))

  await open('/games/{Comet}/channels/distribution/{Nightly}')
  await button(page, 'Actions').first().click()
  await entry(page, 'Track').click()
  // Clicks beside the text.
  await entry(page, 'Rename Track').click({ position: { x: 2, y: 2 } })
  await expect.poll(() => heard.at(-1)).toBe('channels/distribution/track_three_dots/track_menu/rename_track')
})
