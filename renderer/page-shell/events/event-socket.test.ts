import { expect, onTestFinished, test, vi } from 'vitest'

import { startStudio } from '../../../studio/studio.ts'
import { announcePlaytest } from '../../../studio/world/channel-news.ts'
import { publishEvent } from '../../../studio/world/events.ts'
import { manualClock } from '../../../test/clock.ts'
import { RECONNECT_ATTEMPTS, RECONNECT_INTERVAL } from '../../foundation/vocabulary/constants.ts'
import { admitPage } from '../../foundation/testing/main-process.ts'
import { installPageShell } from '../../foundation/testing/page-shell.ts'
import { makeEventSocket } from './event-socket.ts'
import { makeEventsOfGame } from './subscribed-events.ts'

async function startEvents() {
  const clock = manualClock()
  const studio = await startStudio()
  admitPage(studio)
  const { sent } = installPageShell()
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  let isOnline = true
  const tokens: string[] = []
  const socket = makeEventSocket({
    clock,
    async findAddress() {
      const token = studio.signIn(ada).access_token
      tokens.push(token)
      const address = `${studio.wsUrl}/event/namespaces/${studio.world.namespace}/ws`
      return isOnline ? `${address}?auth=${token}` : `ws://127.0.0.1:1/?auth=${token}`
    },
  })
  const events = makeEventsOfGame(socket, comet.id, ada.userId)
  const stops = [socket.open(), events.start()]
  onTestFinished(async () => {
    stops.forEach((stop) => stop())
    printed.mockRestore()
    await studio.stop()
  })
  return {
    clock,
    studio,
    ada,
    comet,
    socket,
    events,
    tokens,
    setOnline: (value: boolean) => (isOnline = value),
    logged: () => JSON.stringify([sent, printed.mock.calls]),
  }
}

test('after a dropped connection the hub reconnects with a new token, gets missed events and answers open requests', async () => {
  const { clock, studio, ada, events, socket, tokens, logged } = await startEvents()
  const news = () => events.get().whatsNew
  await vi.waitFor(() => expect(news().isSubscribed).toBe(true))
  const first = publishEvent(studio.world, 'whats-new')
  await vi.waitFor(() => expect(news().messages).toEqual([first]))

  studio.dropEventSockets()
  await vi.waitFor(() => expect(news().isSubscribed).toBe(false))
  const missed = publishEvent(studio.world, 'whats-new')
  const answer = socket.ask('createEventUserStatus', {
    event_id: missed.id,
    read_at: new Date().toISOString(),
    user_id: ada.userId,
  })
  expect(clock.pending()).toBe(1)
  await clock.advance(RECONNECT_INTERVAL)
  expect(await answer).toMatchObject({ code: 200 })
  await vi.waitFor(() => expect(news().messageHistories?.data).toEqual([missed, first]))
  expect(news().messages).toEqual([first])
  expect(new Set(tokens).size).toBe(2)
  for (const token of tokens) expect(logged()).not.toContain(token)
})

test('reconnecting stops after several failures, and starts again once the network is back', async () => {
  const { clock, studio, events, setOnline, tokens, logged } = await startEvents()
  await vi.waitFor(() => expect(events.get().whatsNew.isSubscribed).toBe(true))
  setOnline(false)
  studio.dropEventSockets()
  for (let attempt = 1; attempt <= RECONNECT_ATTEMPTS; attempt++) {
    await vi.waitFor(() => expect(clock.pending()).toBe(1))
    await clock.advance(RECONNECT_INTERVAL)
  }
  await vi.waitFor(() => expect(logged()).toContain('onReconnectStop'))
  expect([clock.pending(), tokens.length]).toEqual([0, 1 + RECONNECT_ATTEMPTS])
  setOnline(true)
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(events.get().whatsNew.isSubscribed).toBe(true))
  for (const token of tokens) expect(logged()).not.toContain(token)
})

test('the events of a playtest disappear when the member leaves its channel', async () => {
  const { studio, ada, comet, events } = await startEvents()
  const [storm, calm] = ['Storm', 'Calm'].map((name) => comet.playtest(name, 'upcoming').subscribe(ada))
  const past = () => events.get().playtestEvent.messageHistories?.data.map(({ payload }) => payload.name)
  announcePlaytest(studio.world, storm!.row)
  announcePlaytest(studio.world, calm!.row)
  events.followChannels([storm!.id, calm!.id])
  await vi.waitFor(() => expect(past()).toEqual(['Calm', 'Storm']))
  events.followChannels([storm!.id])
  await vi.waitFor(() => expect(events.get().playtestEvent.isSubscribed).toBe(true))
  expect(past()).toEqual(['Storm'])
  events.followChannels([])
  expect(past()).toBeUndefined()

  // The reply to the first request comes after the member has left one of its channels.
  events.followChannels([storm!.id, calm!.id])
  events.followChannels([storm!.id])
  const isDone = { isSubscribed: true, isLoading: false }
  await vi.waitFor(() => expect(events.get().playtestEvent).toMatchObject(isDone))
  expect(past()).toEqual(['Storm'])
})
