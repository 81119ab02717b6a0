import { expect, test } from 'vitest'

import { runningWork, uiWrapper } from '../../main/frame/window/window.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'

test.skipIf(!hasBrowser)('the buttons of the title bar control the window', async ({ onTestFinished }) => {
  const hub = await startBrowserHub()
  onTestFinished(hub.stop)
  const { page, shell } = hub
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const state = () => hub.hub.use(uiWrapper).window?.state()

  await page.getByText('Kelvo Hub v.1.11.0').waitFor()
  await expect.poll(() => page.evaluate('[innerWidth, innerHeight]')).toEqual([1460, 800])

  await press('Maximize')
  await press('Unmaximize')
  await page.getByRole('button', { name: 'Maximize', exact: true }).waitFor()
  expect(state()).toMatchObject({ maximized: false, minimized: false })

  await press('Minimize')
  await expect.poll(() => state()?.minimized).toBe(true)
  hub.hub.use(uiWrapper).showWindow()

  hub.hub.use(runningWork).add(() => true)
  shell.answers.messageBox.push(0, 1)
  await press('Quit application')
  await expect.poll(() => shell.recorded('messageBox').length).toBe(1)
  expect(hub.hub.isQuitting()).toBe(false)
  // There is no tray here from which a hidden window could be opened again, so the hub quits.
  await press('Minimize to tray')
  expect(await shell.ended).toBe(0)
})
