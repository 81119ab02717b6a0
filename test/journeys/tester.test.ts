/** A tester's day: finds builds, plays them, sends feedback, and has new builds the next morning. */
import { test } from 'vitest'

import { hostPlatform } from '../../studio/sample/platforms.ts'
import { addFeedback } from '../../studio/world/feedback.ts'
import { addPlaySession } from '../../studio/world/play-sessions.ts'
import { enterState } from '../../studio/world/playtest-course.ts'
import { memberNamed } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import {
  joinAndInstall,
  lateEvening,
  openChannel,
  sleepUntilUpdated,
  updateAtNight,
} from './channel-steps.ts'
import { button, link, openSampleDesk } from './sample-desk.ts'

test.runIf(hasBrowser)(
  'a tester plays in a playtest, sends feedback, and has the next build in the morning',
  async () => {
    const { studio, page, openAs } = await openSampleDesk()
    const { world } = studio
    const comet = world.game('Comet')
    // Builds for the platform that runs the test, since the hub has to install and play them here.
    const build = (name: string) => comet.build({ platform: hostPlatform, name, playable: true })
    const first = build('Evening build')
    const playtest = comet.playtest('Storm night', 'upcoming')
    // The playtest and the channel below share this one build, which the later step without a
    // folder question depends on.
    playtest.track('Desktop', first)
    const evenings = comet.channel('Evenings').track('Desktop', first)
    const luis = memberNamed(world, 'Luis Ferreira')

    const evening = lateEvening()
    // Installed before the page opens, so that the hub's page sees evening from its start. The
    // same `evening` is passed to sleepUntilUpdated below.
    await page.clock.install({ time: evening })
    await openAs('Luis Ferreira', '/games/{Comet}/channels/discover')
    await page.getByPlaceholder('Search').fill('Storm')
    await page.keyboard.press('Enter')
    await joinAndInstall(page, 'Storm night')
    // Changes the state in the studio and not through the page, so the page has to pick it up by
    // itself.
    enterState(world, playtest.row, { state: 'in_progress' })
    await page.getByText('In progress').waitFor()
    await button(page, 'Play').click()
    await button(page, 'Play').waitFor()

    // The game itself asks for feedback when it is closed.
    const session = addPlaySession(world, first.row, luis, { playtest_id: playtest.id })
    addFeedback(world, session, { title: 'The thunder comes before the lightning' })
    enterState(world, playtest.row, { state: 'completed' })
    // With `disabled: false` the locator matches only an enabled tab, so the click waits until the
    // page lets the member open the feedback.
    await page.getByRole('tab', { name: 'Feedback', disabled: false }).click()
    await page.getByRole('row', { name: /Luis Ferreira.*The thunder/ }).waitFor()

    // This track has the same build. It is already installed, so the hub does not ask for a folder.
    await openChannel(page, 'Evenings')
    await button(page, 'Subscribe').click()
    await button(page, 'Download').click()
    await button(page, 'Play').waitFor()
    // The order matters: the member chooses the nightly update first, and the new build appears in
    // the track afterwards. Otherwise the build could not show that the update came by itself.
    await updateAtNight(page)
    evenings.add(build('Morning build'))
    await sleepUntilUpdated(page, evening, page.getByText('Morning build'))
    await button(page, 'Play').waitFor()
    await link(page, 'My builds').click()
    await page.getByRole('row', { name: /Morning build/ }).waitFor()
    // The evening build must still be listed after the update, next to the new one.
    await page.getByRole('row', { name: /Evening build/ }).waitFor()
  },
)
