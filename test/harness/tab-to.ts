import type { Locator } from 'playwright-core'

/** Presses Tab until the control has the focus, as members without a mouse do. */
export async function tabTo(wanted: Locator): Promise<void> {
  await wanted.waitFor()
  for (let steps = 0; steps < 200; steps++) {
    if (await wanted.evaluate((element) => element.matches(':focus'))) return
    await wanted.page().keyboard.press('Tab')
  }
  throw new Error(`The Tab key does not lead to ${String(wanted)}`)
}
