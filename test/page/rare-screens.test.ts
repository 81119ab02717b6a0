/** Screens that members open only rarely, with only the keyboard. */
import { afterAll, beforeAll, describe, test } from 'vitest'

import { openedUrls } from '../../main/frame/held-calls.ts'
import { LOCAL_BLOCKS_CACHE_SIGNATURE } from '../../shared/api/local-blocks-cache/local-blocks-cache.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { schedulesOf } from '../../studio/world/playtest-course.ts'
import { memberNamed } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { dropFolder } from '../harness/drop-folder.ts'
import { makeGameFolder } from '../harness/game-folder.ts'
import { startSampleHub } from '../harness/sample-hub.ts'
import type { SampleHub } from '../harness/sample-hub.ts'
import { tellOfUpdate } from '../harness/tell-news.ts'
import { walk } from './try-by-keyboard.ts'

describe.runIf(hasBrowser)('rare screens', () => {
  let desk: SampleHub
  let game: Awaited<ReturnType<typeof makeGameFolder>>

  beforeAll(async () => {
    game = await makeGameFolder({ 'Ferrow.sh': '#!/bin/sh\n' })
    desk = await startSampleHub({ libsDir: game.tool.libsDir })
    await desk.signIn('Ada Brandt')
    await desk.page.emulateMedia({ reducedMotion: 'reduce' })
  })
  afterAll(async () => {
    await desk?.stop()
    await game?.remove()
  })

  test('an upload, one that replaces another, and one that is impossible', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, page, open } = desk
      const comet = studio.world.game('Comet')
      const channel = comet.channel('Drops').subscribe(memberNamed(studio.world, 'Ada Brandt'))
      channel.track('Consoles', comet.build({ platform: 'ps5', name: 'For consoles' }))
      channel.track('Busy', comet.build({ platform: 'linux', content: { state: 'UPLOADING', files: [] } }))
      await open('/games/{Comet}/channels/distribution/{Drops}')
      await page.getByText('For consoles').waitFor()
      await dropFolder(page, game.folder, 'Tracks')
      await press('Encrypted build?')
      await meet('Encryption key')
      await press('Cancel')
      await dropFolder(page, game.folder, 'Consoles')
      await meet('Invalid entry point')
      await press('Close')
      await dropFolder(page, game.folder, 'Busy')
      await meet('Your build will take its place.')
    }))

  test('the question before the hub restarts with an Android SDK', () =>
    walk(desk, async ({ press, meet }) => {
      const { running, open } = desk
      await open('/games/{Comet}/devices/androidManager')
      await meet('Pair Android SDK')
      running.shell.answers.openDialog.push([game.folder])
      await press('Pair Android SDK')
      await meet('Are you sure you want to restart?')
    }))

  test("a channel's description and recurring playtest, and the access to a new channel", () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, page, open } = desk
      const comet = studio.world.game('Comet')
      const source = comet.channel('Nightly')
      const ada = memberNamed(studio.world, 'Ada Brandt')
      schedulesOf(studio.world).push({
        id: 'every-other-monday',
        name: 'Monday',
        description: '',
        game_id: comet.id,
        channel_id: source.id,
        created_by: ada.userId,
        public: true,
        dtstart: 'DTSTART:20270104T180000Z',
        rrule: 'RRULE:FREQ=WEEKLY;BYDAY=MO;INTERVAL=2',
        build_snapshot_delta_seconds: 5400,
        playtest_duration_seconds: 3600,
      })
      comet.channel('Mondays', { schedule_id: 'every-other-monday' }).subscribe(ada)
      tenantOf(studio.world).featureFlags.kelvo_connect = false
      await open('/games/{Comet}/channels/distribution/{Mondays}')
      await press('Channel settings')
      await press('Edit Description')
      await meet('Edit Description')
      await press('Cancel')
      await press('Settings')
      await press('Remove this recurring event')
      await meet('Remove Recurring Event')

      await open('/games/{Comet}/channels/discover')
      await press('Create a Distribution Channel')
      await page.getByLabel('Channel name').fill('Jury')
      await press(/^Private/)
      await press('Create')
      await meet('Assign Access to')
    }))

  test('an invitation to a channel', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, running, page, open } = desk
      studio.world.game('Comet').channel('Open house')
      await open('/games/{Comet}/channels/discover')
      await page.getByText('Open house').waitFor()
      const place = withIds(studio.world, '/games/{Comet}/channels/{Open house}')
      running.hub.use(openedUrls).take(`kelvo-hub://redirect-page${place}?share=true`)
      await meet('Invitation To Subscribe')
      await press('Subscribe')
      await page.getByRole('heading', { name: 'Open house' }).waitFor()
    }))

  test('the address of a blocks cache, and an update of the hub that is ready to install', () =>
    walk(desk, async ({ press, meet }) => {
      const { running, page, open } = desk
      await page.route('**/healthz', (route) =>
        route.fulfill({
          body: LOCAL_BLOCKS_CACHE_SIGNATURE,
          headers: { 'access-control-allow-origin': '*' },
        }),
      )
      await open('/games/{Comet}/channels/discover')
      await press('Application Settings')
      await press('Downloads')
      await page.getByText('(not set)').locator('..').getByRole('button', { name: 'Change' }).press('Enter')
      const address = page.getByPlaceholder('Enter an IP address')
      await address.fill('https://cache.test')
      await meet('Please verify the new URL first.')
      await press('Verify')
      await page.locator('input[readonly]').waitFor()
      await address.click()
      await address.fill('')
      await meet('Save')
      await press('Save')
      await press('About')
      tellOfUpdate(running.hub)
      await meet('Update available')
    }))
})
