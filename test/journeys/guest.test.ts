/** A member's day as a guest of another studio, which shows only a few things to guests. */
import { expect, test } from 'vitest'

import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { memberNamed } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { joinAndInstall } from './channel-steps.ts'
import { button, link, openSampleDesk } from './sample-desk.ts'

test.runIf(hasBrowser)(
  'a guest plays a build that another studio shares, and loses sight of it when that studio ends the access',
  async () => {
    const { studio, page, openAs } = await openSampleDesk()
    const { world } = studio
    // This version has no tour for new members.
    tenantOf(world, 'lanternworks').status.version = '2024.4.0'
    const organization = world.organizations.find(({ namespace }) => namespace === 'lanternworks')!
    const tidewalker = world.game('Tidewalker', { organization })
    const secret = tidewalker.channel('Not for guests', { public: false })
    const ada = memberNamed(world, 'Ada Brandt')

    await openAs('Ada Brandt', '/games/{Comet}/channels/discover')
    await link(page, 'Access').waitFor()
    await button(page, 'lanternworks').click()
    await button(page, 'Tidewalker').waitFor()
    expect(await button(page, 'Comet').count()).toBe(0)
    await button(page, 'Tidewalker').click()
    await page.getByRole('link', { name: 'Weekly' }).waitFor()
    const managing = page.getByText(/^(Access|Versions|Create a Distribution Channel|Not for guests)$/)
    expect(await managing.allTextContents()).toEqual([])
    await joinAndInstall(page, 'Weekly')

    // The studio gives her access to another channel, and then ends all her access.
    secret.admit(ada)
    await link(page, 'Discover').click()
    await page.getByRole('link', { name: 'Not for guests' }).waitFor()
    world.guests.splice(0, Infinity, ...world.guests.filter(({ userId }) => userId !== ada.userId))
    await page.reload()
    await page.getByText('Access Denied').waitFor()
    expect(await page.getByText(/^(Weekly|Not for guests)$/).count()).toBe(0)

    await button(page, 'northlight').click()
    await link(page, 'Access').waitFor()
    await link(page, 'My builds').click()
    await page.getByText('No builds', { exact: true }).waitFor()
  },
)
