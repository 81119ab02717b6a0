/** What the hub stores on this machine, on a full disk and after there is space again. */
import { readdir, readFile } from 'node:fs/promises'
import path from 'node:path'

import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest'

import { turnsOf } from '../../studio/services/assistant.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { pressFirst } from '../harness/use-screen.ts'
import { startBadDay } from './bad-day.ts'
import type { BadDay } from './bad-day.ts'

/** Whether one of the hub's records contains the text. */
async function findInFiles(folder: string, text: string): Promise<boolean> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries.filter((entry) => entry.isFile() && entry.name.endsWith('.json'))
  const contents = files.map(({ parentPath, name }) =>
    readFile(path.join(parentPath, name), 'utf8').catch(() => ''),
  )
  return (await Promise.all(contents)).some((content) => content.includes(text))
}

const FULL = 'Your drive is full.'

describe.runIf(hasBrowser)('on a full disk', () => {
  let day: BadDay
  beforeAll(async () => {
    day = await startBadDay()
  })
  afterAll(() => day?.stop())
  afterEach(() => day.heal())

  test('a setting keeps its value, and the member gets a message', async () => {
    const { page, messages } = day
    await day.start('/games/{Comet}/channels/discover')
    await pressFirst(page, 'Application Settings')
    const american = page.getByRole('radio', { name: 'MMM/DD/YYYY' })
    await american.waitFor()
    day.fillDisk()
    await american.click()
    await messages.filter({ hasText: 'could not be saved' }).waitFor()
    await page.getByText(FULL).waitFor()
    expect(await american.isChecked()).toBe(false)
    day.heal()
    await page.getByText(FULL).waitFor({ state: 'detached' })
    await american.click()
    await expect.poll(() => american.isChecked()).toBe(true)
  })

  test('the assistant answers, and the answer is stored later', async () => {
    const { page, studio } = day
    await day.start('/games/{Harbor Lights}/channels/discover')
    day.fillDisk()
    turnsOf(studio.world).push('All is well')
    await pressFirst(page, 'AI Assistant')
    await page.locator('[role=textbox]:focus').waitFor()
    await page.keyboard.type('How is it?')
    await page.keyboard.press('Enter')
    await page.getByText('All is well').waitFor()
    await page.getByText(FULL).waitFor()
    day.heal()
    await page.getByText(FULL).waitFor({ state: 'detached' })
    await day.start('/games/{Harbor Lights}/channels/discover')
    await pressFirst(page, 'AI Assistant')
    await page.getByText('All is well').waitFor()
  })

  test('a build is not installed, the member gets a message, and another press works once there is space', async () => {
    const { page, messages } = day
    await day.start('/games/{Comet}/channels/distribution/{Nightly}')
    const card = page.getByRole('article').filter({ hasText: 'hotfix' })
    const download = card.getByRole('button', { name: 'Download', exact: true })
    const confirm = page.getByRole('dialog').getByRole('button', { name: 'Download', exact: true })
    day.fillDisk()
    await download.click()
    // The hint about smart builds appears only at the first download.
    await page.getByText('Download anyway').click()
    await confirm.click()
    await messages.filter({ hasText: 'could not be downloaded' }).waitFor()
    day.heal()
    await day.closeMessages()
    await download.click()
    await confirm.click()
    await download.waitFor({ state: 'detached' })
    expect(await messages.allInnerTexts()).toEqual([])
  })

  test('new launch arguments stay in the list, and are stored as soon as there is space', async () => {
    const { page, running } = day
    await day.start('/games/{Comet}/channels/discover')
    for (const name of ['Launch Arguments', 'Add new']) await pressFirst(page, name)
    const form = page.getByRole('dialog').last()
    await form.getByRole('textbox', { name: 'Name' }).fill('By night')
    await form.getByRole('textbox', { name: 'Launch arguments' }).fill('-dark')
    await form.getByRole('combobox', { name: 'Platform' }).click()
    await page.getByRole('option', { name: 'Linux' }).first().click()
    day.fillDisk()
    await form.getByRole('button', { name: 'Add', exact: true }).click()
    await page.getByText('By night').waitFor()
    await page.getByText(FULL).waitFor()
    expect(await findInFiles(running.hub.userDataDir, 'By night')).toBe(false)
    day.heal()
    await expect.poll(() => findInFiles(running.hub.userDataDir, 'By night')).toBe(true)
  })
})
