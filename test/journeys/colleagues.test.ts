/** Two members of one studio, each with their own hub, change the same things. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { signInAs } from '../harness/sign-in-as.ts'
import { button, topDialog, entry } from './sample-desk.ts'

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
  "a manager's changes to a channel keep those that a colleague has made in the meantime",
  async ({ onTestFinished }) => {
    const { studio, nightly, ada, mina, openChannel } = await startTwoHubs(onTestFinished)
    await openChannel()
    const edit = async (page: Page, what: string) => {
      await button(page, 'Channel settings').click()
      await button(topDialog(page), `Edit ${what}`).click()
    }
    const field = (page: Page, name: string) => page.getByRole('textbox', { name })
    await edit(ada, 'Description')
    await edit(mina, 'Channel name')
    await field(mina, 'Channel Name').fill('Daily')
    await button(mina, 'Save').click()
    await button(mina, 'Archive channel for everyone').click()
    await button(mina, 'Yes').click()
    await button(mina, 'Unarchive').waitFor()

    await field(ada, 'Description').fill('For the fair')
    await button(ada, 'Save').click()
    await ada.getByText('Channel description updated').waitFor()
    expect(nightly.row).toMatchObject({ name: 'Daily', archived: true, description: 'For the fair' })

    // Ada's page already shows the channel as archived. This time the colleague changes it while the question is open.
    await button(topDialog(ada), 'Delete channel').click()
    await button(mina, 'Unarchive').click()
    await button(mina, 'Create playtest').waitFor()
    await button(topDialog(ada), 'Delete').click()
    await ada.getByText('A colleague has changed this meanwhile').waitFor()
    await button(ada, 'Create playtest').waitFor()
    expect(studio.world.channels).toContain(nightly.row)
  },
)

test.runIf(hasBrowser)(
  "two managers change the same tracks and the same playtest, and each sees the other's changes",
  async ({ onTestFinished }) => {
    const { studio, nightly, ada, mina, openChannel } = await startTwoHubs(onTestFinished)
    const build = studio.world.game('Comet').build({ platform: 'linux', name: 'First' })
    const [desktop, server] = [nightly.track('Desktop', build), nightly.track('Server')]
    await openChannel()
    async function ask(page: Page, track: string, wanted: string) {
      const card = page.getByRole('article').filter({ hasText: track })
      await button(card, 'Actions').click()
      await entry(card, 'Track').hover()
      await entry(card, wanted).click()
    }
    async function rename(page: Page, name: string) {
      await topDialog(page).getByRole('textbox').fill(name)
      await button(topDialog(page), 'Save').click()
    }
    for (const page of [ada, mina]) await ask(page, 'Desktop', 'Rename Track')
    await rename(mina, 'Laptop')
    await mina.getByText('Track updated').waitFor()
    await rename(ada, 'Workstation')
    await ada.getByText('Another try replaces their change: “Laptop”.').waitFor()
    await ada.getByRole('article').filter({ hasText: 'Laptop' }).waitFor()
    await button(topDialog(ada), 'Cancel').click()
    expect(desktop.row.name).toBe('Laptop')

    await ask(ada, 'Server', 'Rename Track')
    await ask(mina, 'Server', 'Delete Track for All Subscribers')
    await button(topDialog(mina), 'Delete').click()
    await mina.getByText('"Server" track deleted!').waitFor()
    await rename(ada, 'Dedicated server')
    await ada.getByText('A colleague has deleted this meanwhile').waitFor()
    await ada.getByRole('article').filter({ hasText: 'Server' }).waitFor({ state: 'detached' })
    expect(studio.world.tracks).not.toContain(server.row)

    const friday = studio.world.game('Comet').playtest('Friday', 'upcoming')
    friday.subscribe(...studio.world.members)
    const address = `${PAGE_URL}#/games/${friday.row.game_id}/channels/playtest/${friday.id}`
    for (const page of [ada, mina]) {
      await page.goto(address)
      await page.reload()
      await button(page, 'Start Playtest').waitFor()
    }
    await Promise.all([ada, mina].map((page) => button(page, 'Start Playtest').click()))
    for (const page of [ada, mina]) {
      await button(page, 'Stop Playtest').waitFor()
      expect(await page.getByText('Failed to start playtest').count()).toBe(0)
    }
  },
)
