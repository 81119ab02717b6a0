import { expect, test, vi } from 'vitest'

import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { publishEvent } from '../../studio/world/events.ts'
import { PATIENCE_MS } from '../../test/patience.ts'
import type { World } from '../../studio/world/world.ts'
import { menus } from '../foundation/vocabulary/hub-routes.ts'
import { WebSocketProvider } from '../page-shell/events/events.ts'
import { gameChoice } from '../page-shell/game-choice/game-choice.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { announcements } from './announcements.tsx'

const announce = (world: World, banner_text: string) =>
  publishEvent(world, 'release-banner', {
    payload: {
      banner_id: banner_text,
      is_active: true,
      created_at: new Date().toISOString(),
      message_type: 'info',
      metadata: { banner_text },
    },
  })

test('banners and news are shown until the member closes them', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  world.game('Comet')
  announce(world, 'The cafeteria is closed')
  publishEvent(world, 'whats-new')

  const start = () =>
    open([announcements, gameChoice], { as: ada, at: menus.games, providers: [WebSocketProvider] })
  const page = await start()
  await page.sees('The cafeteria is closed')
  await page.sees('New Kelvo Updates Available!')
  await page.sees('at /games/')
  // Their order on the page doesn't matter.
  const news = ['The cafeteria is closed', 'New Kelvo Updates Available!']
  const countShown = () => news.filter((text) => document.body.textContent.includes(text)).length
  for (const left of [1, 0]) {
    await page.press('Close')
    await vi.waitFor(() => expect(countShown()).toBe(left), { timeout: PATIENCE_MS })
  }

  await start()
  await page.sees('at /games/')
  announce(world, 'It is open again')
  await page.sees('It is open again')
  await page.seesNot('The cafeteria is closed')
  await page.seesNot('New Kelvo Updates Available!')
})

test('news is shown only after a new member has finished the welcome tour', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const remy = world.member('Remy Castell', 'admin')
  world.game('Comet')
  const { status, onboardingStates } = tenantOf(world)
  status.version = '2025.3.0'
  publishEvent(world, 'whats-new')
  announce(world, 'The cafeteria is closed')
  const start = () =>
    open([announcements, gameChoice], { as: remy, at: menus.games, providers: [WebSocketProvider] })

  const page = await start()
  await page.sees('The cafeteria is closed')
  await page.seesNot('New Kelvo Updates Available!')
  onboardingStates.unshift({
    user_id: remy.userId,
    namespace: remy.namespace,
    application: 'hub',
    state_name: 'TOUR_FINISH',
    is_skipped: false,
    created_at: world.time(),
  })
  await start()
  await page.sees('New Kelvo Updates Available!')
})
