/** Two members of one studio, each with a hub of their own, change the same things. */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'

const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true })
const dialog = (page: Page) => page.getByRole('dialog').last()

async function startTwoHubs(onEnd: (stop: () => Promise<void>) => void) {
  const studio = await startStudio()
  const members = ['Ada Brandt', 'Mina Okafor'].map((name) => studio.world.member(name, 'admin'))
  const nightly = studio.world
    .game('Comet')
    .channel('Nightly')
    .subscribe(...members)
  const hubs = await Promise.all(
    members.map(() => startBrowserHub({ studio: { buildVars: studio.hubVars } })),
  )
  onEnd(async () => {
    await Promise.all(hubs.map((hub) => hub.stop()))
    await studio.stop()
  })
  const [ada, mina] = hubs.map(({ page }) => page) as [Page, Page]
  const openChannel = () =>
    Promise.all(
      hubs.map(async ({ hub, page }, at) => {
        await signInAs(members[at]!.displayName, hub, studio)
        await page.goto(`${PAGE_URL}#/games/${nightly.row.game_id}/channels/distribution/${nightly.id}`)
        await page.reload()
        await button(page, 'Channel settings').waitFor()
      }),
    )
  return { studio, nightly, ada, mina, openChannel }
}

test.runIf(hasBrowser)(
  'what a manager does to a channel leaves alone what a colleague has done to it meanwhile',
  async ({ onTestFinished }) => {
    const { studio, nightly, ada, mina, openChannel } = await startTwoHubs(onTestFinished)
    await openChannel()
    const edit = async (page: Page, place: 'first' | 'last') => {
      await button(page, 'Channel settings').click()
      await button(dialog(page), 'Edit')[place]().click()
    }
    const field = (page: Page, name: string) => page.getByRole('textbox', { name })
    await edit(ada, 'last')
    await edit(mina, 'first')
    await field(mina, 'Channel Name').fill('Daily')
    await button(mina, 'Save').click()
    await button(mina, 'Archive channel for everyone').click()
    await button(mina, 'Yes').click()
    await button(mina, 'Unarchive').waitFor()

    await field(ada, 'Description').fill('For the fair')
    await button(ada, 'Save').click()
    await ada.getByText('Channel description updated').waitFor()
    expect(nightly.row).toMatchObject({ name: 'Daily', archived: true, description: 'For the fair' })

    // The page has learned of the archive. Now it is the question that is overtaken.
    await button(dialog(ada), 'Delete channel').click()
    await button(mina, 'Unarchive').click()
    await button(mina, 'Create playtest').waitFor()
    await button(dialog(ada), 'Delete').click()
    await ada.getByText('A colleague has changed this meanwhile').waitFor()
    await button(ada, 'Create playtest').waitFor()
    expect(studio.world.channels).toContain(nightly.row)
  },
)
