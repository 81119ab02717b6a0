/** A new studio sets up its first game, in a real hub. */
import { readdir, readFile } from 'node:fs/promises'
import path from 'node:path'

import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { apiKeysOf } from '../../studio/services/config.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { chooseSmartBuild, dropFolder } from '../harness/drop-folder.ts'
import { makeGameFolder } from '../harness/game-folder.ts'

const FILES = { 'Ferrow.sh': '#!/bin/sh\n', 'Content/Isle.pak': 'an island '.repeat(10_000) }

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

/** Nora closes the welcome, because a studio without games has no tour. The hub then offers to set up a game. */
async function openNewStudio() {
  const desk = await makeGameFolder(FILES)
  onTestFinished(desk.remove)
  const studio = await startStudio()
  onTestFinished(() => studio.stop())
  const { world } = studio
  const nora = world.member('Nora Quist', 'admin')
  const tenant = tenantOf(world)
  tenant.status.version = '2025.3.0'
  tenant.newcomers.add(nora.userId)
  const hub = await startBrowserHub({
    studio: { buildVars: studio.hubVars },
    libsDir: desk.tool.libsDir,
  })
  onTestFinished(hub.stop)
  await hub.hub.use(sessionManager).setSession(SessionHelper.intoDestructured(studio.signIn(nora))!)
  await hub.page.goto(`${PAGE_URL}#/games`)
  await hub.page.reload()
  await press(hub.page, 'Start Quick Tour')
  await hub.page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
  return { ...hub, studio, world, desk }
}

async function answer(page: Page): Promise<void> {
  await page.getByLabel('Game Name').fill('Ferrow Isle')
  await page.getByRole('checkbox', { name: 'Linux', exact: true }).click()
  await press(page, 'Next')
  for (const part of ['Version', 'Configuration']) await page.getByRole('checkbox', { name: part }).click()
  await press(page, 'Next')
  for (const name of ['Debug', 'Release']) await page.getByRole('checkbox', { name }).click()
  await press(page, 'Next')
  await press(page, 'Finish')
}

/** The files below the folder that contain the text. */
async function findText(folder: string, text: string): Promise<string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath, entry.name))
  const contents = await Promise.all(files.map((file) => readFile(file, 'latin1').catch(() => '')))
  return files.filter((_, at) => contents[at]!.includes(text))
}

test.runIf(hasBrowser)(
  'a new studio answers the set-up questions, uploads its first build and installs it',
  async () => {
    const { page, folder, world, desk } = await openNewStudio()
    await press(page, 'Set Up My Game')
    await answer(page)
    await press(page, 'Finish Setup')
    await page.getByText('A new game successfully added!').waitFor()

    const key = apiKeysOf(world)[0]!.key
    await page.getByText(key, { exact: true }).first().click()
    await press(page, 'Release')
    const [, release] = world.tracks
    const line = page.locator('pre').filter({ hasText: 'update-head' })
    expect(await line.textContent()).toBe(
      `.\\nimbrelcli.exe track update-head --track-id ${release!.id} --build-id <build_id> --version-id <version_id> --namespace ${world.namespace} --apikey ${key}`,
    )

    await press(page, 'Finish Setup')
    const card = page.getByRole('article').filter({ hasText: 'RELEASE' })
    await card.getByText('No head assigned to this track').waitFor()
    expect(await findText(folder, key)).toEqual([])
    expect(await findText(folder, 'Ferrow Isle')).not.toEqual([])

    await dropFolder(page, desk.folder, 'RELEASE')
    await chooseSmartBuild(page)
    await page.getByPlaceholder('Enter version name').fill('0.0.1')
    await page.getByPlaceholder('Enter build name').fill('First')
    await press(page, 'Upload')
    await card.getByRole('button', { name: 'Download' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Download' }).click()
    await card.getByRole('button', { name: 'Play', exact: true }).waitFor()
  },
)

test.runIf(hasBrowser)(
  'if the page reloads during the set-up, the half-made game is deleted and the answers are offered again',
  async () => {
    const { page, studio, world } = await openNewStudio()
    await press(page, 'Set Up My Game')
    await answer(page)
    const goOn = studio.faults.every('POST */tracks', { delayMs: 600_000 })
    await press(page, 'Finish Setup')
    await expect.poll(() => studio.requests.some(({ path: asked }) => asked.endsWith('/tracks'))).toBe(true)
    expect(world.games).toHaveLength(1)
    await page.reload()
    await page.getByText('Ready to set up your game in Kelvo?').waitFor()
    expect([world.games, world.channels, world.tracks]).toEqual([[], [], []])

    goOn()
    await press(page, 'Set Up My Game')
    await press(page, 'Continue Setup')
    await press(page, 'Finish')
    await press(page, 'Finish Setup')
    await page.getByText('A new game successfully added!').waitFor()
    expect(world.games.map(({ name }) => name)).toEqual(['Ferrow Isle'])
    expect(world.tracks.map(({ name }) => name)).toEqual(['DEBUG', 'RELEASE'])
  },
)
