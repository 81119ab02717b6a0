import type { Page } from 'playwright-core'

/** Drags a folder from the desktop to the element with this text, and drops it there. */
export async function dropFolder(page: Page, folder: string, text: string): Promise<void> {
  const place = (await page.getByText(text, { exact: true }).first().boundingBox())!
  const desktop = await page.context().newCDPSession(page)
  const data = { items: [], files: [folder], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'dragOver', 'dragOver', 'drop'] as const) {
    await desktop.send('Input.dispatchDragEvent', { type, x: place.x + 4, y: place.y + 4, data })
    // Cards become drop targets only after they have rendered again.
    await page.evaluate('new Promise((resolve) => requestAnimationFrame(resolve))')
  }
}

/** The upload form has no such choice if the tool for legacy builds cannot run here. */
export async function chooseSmartBuild(page: Page): Promise<void> {
  await page.getByPlaceholder('Enter version name').waitFor()
  const choice = page.getByRole('radio', { name: 'Smart Build' })
  if (await choice.isVisible()) await choice.click()
}
