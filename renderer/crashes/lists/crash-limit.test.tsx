import { expect, test, vi } from 'vitest'

import { publishEvent } from '../../../studio/world/events.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { WebSocketProvider } from '../../page-shell/events/events.ts'
import { gameChoice } from '../../page-shell/game-choice/game-choice.ts'
import type { PageFeature } from '../../page-shell/page-feature.tsx'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { useCrashLimitReached } from './crash-limit.ts'

test('a crash limit applies until its reset time, and new events replace it', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.world.game('Comet')
  const tell = (refresh_at: string) =>
    publishEvent(studio.world, 'crash-limit-reached', { payload: { refresh_at } })
  tell('2001-01-01T00:00:00Z')
  tell('2101-01-01T00:00:00Z')

  function Limit() {
    const { isCrashLimitReached, limitResetAt } = useCrashLimitReached()
    return <p>{isCrashLimitReached ? `until ${limitResetAt}` : 'no limit'}</p>
  }
  const feature: PageFeature = {
    gameRoutes: [
      { path: '*', Component: Limit },
      { index: true, Component: Limit },
    ],
  }
  const page = await open([feature, gameChoice], { as: ada, at: menus.games, providers: [WebSocketProvider] })
  await page.sees('until 2101-01-01T00:00:00Z')
  tell('2001-01-02T00:00:00Z')
  await page.sees('no limit')
  tell('2102-01-01T00:00:00Z')
  await page.sees('until 2102-01-01T00:00:00Z')
})

test('a crash limit ends at its reset time, even if the timer fires early', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.world.game('Comet')
  publishEvent(studio.world, 'crash-limit-reached', { payload: { refresh_at: '2101-01-01T00:00:00Z' } })
  const shown: boolean[] = []
  function Limit() {
    shown.push(useCrashLimitReached().isCrashLimitReached)
    return null
  }
  const feature: PageFeature = { gameRoutes: [{ index: true, Component: Limit }] }
  shortenPauses(Infinity)
  await open([feature, gameChoice], { as: ada, at: menus.games, providers: [WebSocketProvider] })
  await vi.waitFor(() => expect(shown.join()).toContain('true,false'))
})
