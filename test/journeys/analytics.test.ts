import { expect, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { signIn } from '../harness/sign-in.ts'
import { button, link, openSampleDesk } from './sample-desk.ts'

test.runIf(hasBrowser)('the makers hear of a launch, a sign-in, and what is pressed', async () => {
  const { page } = await openSampleDesk({ env: { NIMBREL_GOOGLE_TRACKING_ID: 'G-1' } })
  const heard: (string | null)[] = []
  await page.route('https://www.google-analytics.com/**', async (route) => {
    const event = new URLSearchParams(route.request().postData() ?? '')
    heard.push(event.get('ep.click_data') || event.get('en'))
    await route.fulfill({ status: 204, headers: { 'access-control-allow-origin': '*' } })
  })
  await page.reload()
  await expect.poll(() => heard).toContain('first_launch')

  await signIn(page, 'Ada Brandt')
  await button(page, 'Comet').click()
  await link(page, 'My builds').click()
  await expect.poll(() => heard).toEqual(expect.arrayContaining(['Login', 'page_view', 'my_builds']))
})
