import type { Page } from 'playwright-core'

/** Signs in on the studio's own page, which the hub opens in the browser. */
export async function signInWithBrowser(page: Page, name: string): Promise<void> {
  const opened = page.context().waitForEvent('page')
  await page.getByRole('button', { name: 'Log in' }).click()
  await (await opened).getByRole('link', { name }).click()
}
