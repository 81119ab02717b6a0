import type { Page } from 'playwright-core'

/** In the browser that the hub has opened, on the studio's own page. */
export async function signInWithBrowser(page: Page, name: string): Promise<void> {
  const opened = page.context().waitForEvent('page')
  await page.getByRole('button', { name: 'Log in' }).click()
  await (await opened).getByRole('link', { name }).click()
}
