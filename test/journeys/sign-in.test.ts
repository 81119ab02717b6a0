/*
 * Drives one hub in a browser through the sessions of two members, from the first start to the
 * log-out. Queued studio faults make single requests fail, and the page's fake clock shortens the
 * wait while the browser is offline. Each fault is queued just before the step that runs into it.
 * The second sign-in has to come after the first member's data was on the page, because the test
 * checks that none of it is left.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { signInWithBrowser } from '../harness/sign-in.ts'
import { PATIENCE_MS } from '../patience.ts'

/** The page retries a request for half a minute before it reports that the network is gone. */
async function isShownLater(page: Page, text: string): Promise<boolean> {
  // Needs page.clock.install() first. Each poll moves the page's time on by 10 seconds, so about
  // three polls cover the half minute.
  await page.clock.runFor(10_000)
  return page.getByText(text).isVisible()
}

test.runIf(hasBrowser)(
  'two members share a machine, with a first start, a lost network and an expired session',
  async ({ onTestFinished }) => {
    const studio = await startStudio()
    const ada = studio.world.member('Ada Brandt', 'admin')
    studio.world.member('Luis Ferreira', 'user')
    studio.world.game('Comet').channel('Nightly').subscribe(ada)
    studio.world.game('Harbor Lights')
    const hub = await startBrowserHub({ isFirstStart: true, studio: { buildVars: studio.hubVars } })
    onTestFinished(async () => {
      await hub.stop()
      await studio.stop()
    })
    const { page } = hub
    const sees = (text: string) => page.getByText(text).first().waitFor()
    const lookAround = async () => {
      for (const name of ['Versions', 'Discover']) await page.getByRole('link', { name, exact: true }).click()
    }

    await page.getByRole('checkbox').click()
    await page.getByRole('button', { name: 'Complete Setup' }).click()
    await signInWithBrowser(page, 'Ada Brandt')
    await page.getByRole('button', { name: 'Comet' }).click()
    await sees('Nightly')

    // The studio rejects the token once. The hub must renew it without showing an error.
    studio.faults.next('GET /channel/*', { status: 401 })
    await lookAround()
    await sees('Nightly')

    await page.clock.install()
    await page.context().setOffline(true)
    await lookAround()
    await expect.poll(() => isShownLater(page, 'No network connection'), { timeout: PATIENCE_MS }).toBe(true)
    await page.context().setOffline(false)
    await sees('Nightly')

    studio.faults.next('POST /iam/v3/oauth/token', { status: 400, body: { error: 'invalid_grant' } })
    // Refreshes at once through the main process, so the test does not wait for the token to
    // expire.
    await hub.hub.use(sessionManager).refreshSession()
    await sees('You have been logged out due to session timeout.')
    await signInWithBrowser(page, 'Luis Ferreira')
    await sees('Choose game')
    // textContent includes hidden elements too, so leftovers that are merely invisible also fail.
    expect(await page.locator('body').textContent()).not.toMatch(/Ada|Nightly/)

    await hub.restart()
    // Reads hub.page again, because `page` was taken before the restart.
    await hub.page.getByTitle('Luis Ferreira').click()
    await hub.page.getByText('Log out').click()
    await hub.page.getByRole('button', { name: 'Log in' }).waitFor()
  },
)
