import { expect, test } from 'vitest'

import { startStudio } from '../../studio/studio.ts'
import { streamsOf } from '../../studio/world/events.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { signInAs } from '../harness/sign-in-as.ts'
import { signInWithBrowser } from '../harness/sign-in.ts'

async function startWithNightly() {
  const studio = await startStudio()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.world.game('Harbor Lights')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const track = nightly.track('Desktop', comet.build({ name: 'Comet 0.9', files: 2 }))
  const link = `kelvo-hub://redirect-page/games/${comet.id}/channels/${nightly.id}/tracks/${track.id}`
  return { studio, comet, link }
}

test.runIf(hasBrowser)(
  'a link that starts the hub opens the build of its track after the sign-in',
  async ({ onTestFinished }) => {
    const { studio, link } = await startWithNightly()
    const { page, stop } = await startBrowserHub({
      studio: { buildVars: studio.hubVars },
      // On Windows, the link is an argument of the program.
      platform: 'win32',
      args: ['entry', link],
    })
    onTestFinished(async () => {
      await stop()
      await studio.stop()
    })
    await signInWithBrowser(page, 'Ada Brandt')
    await page.getByRole('heading', { name: 'Nightly' }).waitFor()
    await page.getByText('Comet 0.9').waitFor()

    // The page must also be connected to the studio's event socket, which rejects pages of other origins.
    await expect.poll(() => streamsOf(studio.world).live.getEventListenerSet('event').size).toBe(1)
  },
)

test.runIf(hasBrowser)(
  'a link that starts the hub opens its own game, not the one that the member had open last',
  async ({ onTestFinished }) => {
    const { studio, comet, link } = await startWithNightly()
    const browserHub = await startBrowserHub({ studio: { buildVars: studio.hubVars }, platform: 'win32' })
    onTestFinished(async () => {
      await browserHub.stop()
      await studio.stop()
    })
    await signInAs('Ada Brandt', browserHub.hub, studio)
    await browserHub.page.getByRole('button', { name: comet.row.name }).click()
    await browserHub.page.getByRole('link', { name: 'Nightly' }).waitFor()

    await browserHub.restart({ args: ['entry', `${link}?download=true`] })
    await browserHub.page.getByText('Location to download').waitFor()
  },
)
