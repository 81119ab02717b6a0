import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { announcePlaytest } from '../../studio/world/channel-news.ts'
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { useSubscribedEvent, WebSocketProvider } from '../page-shell/events/events.ts'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { useSubscribedChannels } from '../page-shell/shared-state/subscribed-channels.ts'
import { shortenPauses, startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { PlaytestNews } from './playtest-news.ts'

test('the subscribed channels are read again once for each new state of a playtest', async () => {
  const { studio, clock, open } = await startScreenTest()
  shortenPauses()
  const ada = studio.world.member('Ada Brandt')
  const comet = studio.world.game('Comet')
  const playtest = comet.playtest('Boss fight').subscribe(ada)
  announcePlaytest(studio.world, playtest.row)

  const Told = () => <p>{useSubscribedEvent().playtestEvent?.messageHistories ? 'listening' : 'deaf'}</p>
  const feature: PageFeature = {
    gameRoutes: [{ path: gamePath.channels, Component: Told }],
    gameWorkers: [PlaytestNews],
  }
  const at = generatePath(gamePath.channels, { gameId: comet.id })
  const page = await open(feature, { as: ada, at, providers: [WebSocketProvider] })
  await page.sees('listening')
  // The archived channels are read together with the other two lists, so counting them is enough.
  const listsRead = () =>
    studio.requests.filter(({ path, query }) => path.endsWith('/channels/me') && query['archived'] === 'true')
      .length
  expect(listsRead()).toBe(1)
  await clock.advance(1000)
  announcePlaytest(studio.world, playtest.row, { state: 'in_progress' })
  await vi.waitFor(() => expect(listsRead()).toBe(2))
  await clock.advance(1000)
  announcePlaytest(studio.world, playtest.row, { state: 'completed' })
  await vi.waitFor(() => expect(listsRead()).toBe(3))
})

test('the next playtest of a series appears in an open hub, with its earlier events', async () => {
  const { studio, open } = await startScreenTest()
  shortenPauses()
  const ada = studio.world.member('Ada Brandt')
  const comet = studio.world.game('Comet')
  comet.playtest('First week').subscribe(ada)
  function Told() {
    const followed = useSubscribedChannels().data.playtest.map(({ name }) => name)
    const told = useSubscribedEvent().playtestEvent?.messageHistories?.data.map(({ payload }) => payload.name)
    return <p>{`follows ${followed.join(', ')}; told of ${told?.join(', ')}.`}</p>
  }
  const feature: PageFeature = {
    gameRoutes: [{ path: gamePath.channels, Component: Told }],
    gameWorkers: [PlaytestNews],
  }
  const at = generatePath(gamePath.channels, { gameId: comet.id })
  const page = await open(feature, { as: ada, at, providers: [WebSocketProvider] })
  await page.sees('follows First week; told of .')
  announcePlaytest(studio.world, comet.playtest('Second week').subscribe(ada).row)
  await page.sees('follows First week, Second week; told of Second week.')
})
