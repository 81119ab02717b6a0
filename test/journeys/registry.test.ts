/** Devkits that the members of a studio share. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { signInAs } from '../harness/sign-in-as.ts'
import { openTestRoom } from '../tools/devkits/test-room.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'

const BOOTH = '192.0.2.45'
const forMany = { KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE: 'true' }

const inDialog = (page: Page) => page.getByRole('dialog').last()
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click()
const pressInDialog = (page: Page, name: string) =>
  inDialog(page).getByRole('button', { name, exact: true }).click()

test.runIf(hasBrowser)(
  'a devkit that a member has registered gets the builds of their track, and is visible to a colleague',
  async ({ onTestFinished }) => {
    const studio = await startStudio()
    const members = ['Ada Brandt', 'Mina Okafor'].map((name) => studio.world.member(name, 'admin'))
    const comet = studio.world.game('Comet')
    const nightly = comet.channel('Nightly').subscribe(...members)
    nightly.track('Debug', comet.build({ platform: 'ps5', files: { 'Comet.pkg': 100_000 } }))
    const room = await openTestRoom()
    await placeDiffer(room.hub.libsDir)
    const [ada, mina] = await Promise.all([
      startBrowserHub({
        studio: { buildVars: studio.hubVars },
        ...room.hub,
        env: { ...room.hub.env, ...forMany },
        buildVars: { ...room.hub.buildVars, PAGE_PLATFORM: 'win32' },
      }),
      startBrowserHub({ studio: { buildVars: studio.hubVars }, env: forMany }),
    ])
    onTestFinished(async () => {
      await Promise.all([ada.stop(), mina.stop()])
      await studio.stop()
      await room.close()
    })
    const devices = `${PAGE_URL}#/games/${comet.id}/devices/ps5Manager`
    const { page } = ada
    await signInAs('Ada Brandt', ada.hub, studio)
    await page.goto(devices)
    await page.reload()

    await press(page, 'Register')
    await page.getByRole('textbox', { name: 'Device name' }).fill('Sound desk')
    await page.getByRole('textbox', { name: 'IP address' }).fill(` ${BOOTH}`)
    await pressInDialog(page, 'Add')
    await page.getByText('"Sound desk" added').waitFor()
    await press(page, 'Add')
    await page.getByRole('textbox', { name: 'Device group name' }).fill('Night soak')
    await pressInDialog(page, 'Add')
    await page.getByPlaceholder('Add device').fill('desk')
    await page.getByRole('option', { name: 'Sound desk' }).click()
    await pressInDialog(page, 'Add')
    await page.getByText('"Night soak" updated').waitFor()
    await page.getByRole('row', { name: 'Night soak' }).getByText('Add to local').click()
    await page.getByRole('article').filter({ hasText: 'Sound booth' }).waitFor()

    await page.goto(`${PAGE_URL}#/games/${comet.id}/channels/distribution/${nightly.id}`)
    await page.reload()
    await press(page, 'Download')
    await page.getByText('Build size').waitFor()
    await pressInDialog(page, 'Download')
    await page.getByRole('button', { name: 'Deploy', exact: true }).waitFor()
    await press(page, 'Actions')
    await page.getByText('Track', { exact: true }).hover()
    await page.getByText('Assign To Device').click()
    await inDialog(page).getByRole('button', { name: 'Sound desk' }).click()
    await press(page, 'Yes')
    await inDialog(page).waitFor({ state: 'detached' })
    await press(page, 'Deploy')
    await page.getByText(`PS5 deployment successful: Comet to ${BOOTH}`).waitFor()

    await signInAs('Mina Okafor', mina.hub, studio)
    await mina.page.goto(devices)
    await mina.page.reload()
    await mina.page.getByRole('row', { name: 'Night soak' }).getByText('1 Device').click()
    expect(await inDialog(mina.page).getByRole('row').allTextContents()).toEqual([`${BOOTH}Sound desk`])
  },
)
