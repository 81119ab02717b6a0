/** Three complete tasks with only the keyboard. */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { tabTo } from '../harness/tab-to.ts'
import { button, topDialog, heading, link, openSampleDesk } from './sample-desk.ts'

/** Reaches the control with the Tab key and presses Enter. */
async function enter(control: Locator): Promise<void> {
  await tabTo(control)
  await control.page().keyboard.press('Enter')
}

/** Reaches the field with the Tab key and types the text. */
async function write(field: Locator, text: string): Promise<void> {
  await tabTo(field)
  await field.page().keyboard.type(text)
}

test.runIf(hasBrowser)('a channel is found, followed and its build installed', async () => {
  const { page, openAs } = await openSampleDesk()
  await openAs('Luis Ferreira', '/games/{Comet}/channels/discover')
  await enter(page.getByRole('main').getByRole('link', { name: /^Nightly/ }))
  await heading(page, 'Nightly').waitFor()
  await enter(button(page, 'Subscribe'))
  const card = page.getByRole('article').first()
  await enter(button(card, 'Download'))
  await enter(button(card, 'Download anyway'))
  await page.getByText('Build size').waitFor()
  await enter(button(topDialog(page), 'Download'))
  await tabTo(button(card, 'Play'))
})

test.runIf(hasBrowser)('a channel gets its first track', async () => {
  const { page, openAs } = await openSampleDesk()
  await openAs('Ada Brandt', '/games/{Comet}/channels/discover')
  await enter(button(page, 'Create a Distribution Channel'))
  await write(topDialog(page).getByRole('textbox', { name: 'Channel name' }), 'Evenings')
  await page.keyboard.press('Enter')
  await heading(page, 'Evenings').waitFor()
  await enter(button(page, 'Add track'))
  await write(topDialog(page).getByRole('textbox', { name: 'Track name' }), 'Desktop')
  await write(topDialog(page).getByRole('combobox', { name: 'Platform' }), 'Linux (x64)')
  await page.getByRole('option', { name: 'Linux (x64)' }).waitFor()
  await page.keyboard.press('Enter')
  await enter(button(topDialog(page), 'Add'))
  await page.getByRole('article').filter({ hasText: 'Desktop' }).first().waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  expect(await page.evaluate('document.activeElement === document.body')).toBe(false)
})

test.runIf(hasBrowser)('a crash is read, and the assistant is asked about it', async () => {
  const { page, openAs } = await openSampleDesk()
  await openAs('Ada Brandt', '/games/{Harbor Lights}/crash/issue')
  await enter(link(page, 'Save file locked by another process'))
  await heading(page, 'Save file locked by another process').waitFor()
  await tabTo(page.getByRole('tab', { name: 'Callstack' }))
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await page.getByRole('tab', { name: 'Flight Recorder', selected: true }).waitFor()
  await page.keyboard.press('Home')
  await page.keyboard.press('Enter')
  await enter(button(page, 'Analyze'))
  const assistant = page.getByRole('complementary', { name: 'AI Assistant' })
  await assistant.getByRole('log').waitFor()
  // The text field is disabled until the first answer is complete.
  const question = assistant.getByRole('textbox', { disabled: false })
  await question.waitFor()
  await write(question, 'Who has seen it?')
  await page.keyboard.press('Enter')
  await assistant.getByText('Who has seen it?').waitFor()
})
