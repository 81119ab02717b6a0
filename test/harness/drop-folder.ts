import type { Page } from 'playwright-core'

/** As the desktop does when a member drags a folder from it, onto what shows that text. */
export async function dropFolder(page: Page, folder: string, text: string): Promise<void> {
  const place = (await page.getByText(text, { exact: true }).first().boundingBox())!
  const desktop = await page.context().newCDPSession(page)
  const data = { items: [], files: [folder], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'dragOver', 'dragOver', 'drop'] as const) {
    await desktop.send('Input.dispatchDragEvent', { type, x: place.x + 4, y: place.y + 4, data })
    // The cards get ready for what comes over them.
    await page.evaluate('new Promise((resolve) => requestAnimationFrame(resolve))')
  }
}

/** The upload form has no such choice where the tool for legacy builds does not run. */
export async function chooseSmartBuild(page: Page): Promise<void> {
  await page.getByPlaceholder('Enter version name').waitFor()
  const choice = page.getByRole('radio', { name: 'Smart Build' })
  if (await choice.isVisible()) await choice.click()
}
