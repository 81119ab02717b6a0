import { generatePath, Link } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'

import { announcePlaytest } from '../../../studio/world/channel-news.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import type { PageFeature } from '../page-feature.tsx'
import { startScreenTest } from '../testing/screen-test.tsx'
import { useSubscribedEvent, useWebSocketRequest, WebSocketProvider } from './events.ts'

test('members get the events of the channels they follow in the open game, and can answer an invitation', async () => {
  let connections = 0
  class CountedSocket extends WebSocket {
    constructor(address: string) {
      super(address)
      connections++
    }
  }
  vi.stubGlobal('WebSocket', CountedSocket)
  onTestFinished(() => void vi.unstubAllGlobals())

  const { studio, open } = await startScreenTest()
  const { world } = studio
  const [ada, luis] = [world.member('Ada Brandt', 'admin'), world.member('Luis Ferreira')]
  const [comet, harbor] = [world.game('Comet'), world.game('Harbor')]
  const followed = comet.playtest('Boss fight').subscribe(ada)
  const other = comet.playtest('Not mine')
  const [seen, fresh] = ['Seen', 'Fresh'].map((name) => comet.channel(name).invite(ada, luis))
  const quay = harbor.channel('Quay').invite(ada)
  const tide = harbor.playtest('High tide').subscribe(ada)

  function Told() {
    const { playtestEvent, userEvent } = useSubscribedEvent()
    const { request, error } = useWebSocketRequest({ onSuccess: () => userEvent?.fetchHistory() })
    const invitations = userEvent?.messageHistories?.data ?? []
    const read = (at: number) => {
      const payload = {
        event_id: invitations[at]!.id,
        read_at: new Date().toISOString(),
        user_id: ada.userId,
      }
      void request('createEventUserStatus', { payload })
    }
    return (
      <>
        <p>{playtestEvent?.isSubscribed ? 'listening' : 'deaf'}</p>
        <p>{`live: ${playtestEvent?.messages.map(({ payload }) => payload.name).join()}.`}</p>
        <p>{`past: ${playtestEvent?.messageHistories?.data.map(({ payload }) => payload.name).join()}.`}</p>
        <p>{`new: ${invitations.map(({ payload }) => (payload.is_read ? '' : payload.channel?.name)).join()}.`}</p>
        <p>{`refused: ${error?.errorMessage}`}</p>
        <button type="button" onClick={() => read(invitations.length - 1)}>
          Accept the oldest
        </button>
        <button type="button" onClick={() => void request('listHistoryEvent', { payload: {} })}>
          Ask badly
        </button>
        <Link to={generatePath(gamePath.channels, { gameId: harbor.id })}>To the harbor</Link>
      </>
    )
  }
  announcePlaytest(world, followed.row)
  const feature: PageFeature = { gameRoutes: [{ path: gamePath.channels, Component: Told }] }
  const at = generatePath(gamePath.channels, { gameId: comet.id })
  const page = await open(feature, { as: ada, at, providers: [WebSocketProvider] })
  await page.sees('past: Boss fight.')
  await page.sees('listening')
  await page.sees(`new: ${fresh!.row.name},${seen!.row.name}.`)
  announcePlaytest(world, other.row)
  announcePlaytest(world, followed.row, { state: 'in_progress' })
  await page.sees('live: Boss fight.')

  await page.press('Accept the oldest')
  await page.sees(`new: ${fresh!.row.name},.`)
  await page.press('Ask badly')
  await page.sees('refused: invalid request')

  await page.press('To the harbor')
  await page.sees(`new: ${quay.row.name}.`)
  await page.sees('listening')
  announcePlaytest(world, followed.row, { state: 'completed' })
  announcePlaytest(world, tide.row)
  await page.sees('live: High tide.')
  expect(connections).toBe(1)
})
