import type { ReactNode } from 'react'
import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { SmartBuildChannels } from '../../shared/installers/smart-build-channels.ts'
import { announcePlaytest } from '../../studio/world/channel-news.ts'
import { publishEvent } from '../../studio/world/events.ts'
import { makeSampleDeployNotice } from '../../test/harness/tell-news.ts'
import { NotificationConsoleProxyHelper } from '../foundation/proxies/proxies.ts'
import { gameChannelPath, gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { useMember } from '../foundation/state/state.ts'
import { WebSocketProvider } from '../page-shell/events/events.ts'
import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import type { PageParts } from '../page-shell/page-feature.tsx'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { notifications } from './notifications.ts'

async function openPanelTest() {
  const { studio, hub, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  return {
    studio,
    hub,
    ada,
    comet,
    open: (...providers: PageParts['providers']) =>
      open(notifications, {
        as: ada,
        at: generatePath(gamePath.versions, { gameId: comet.id }),
        providers: [WebSocketProvider, ...providers],
      }),
  }
}

/** The page of a channel reloads the list in the same way when the member leaves the channel. */
function ReadChannelsAgain({ children }: { children: ReactNode }) {
  const { namespace } = useMember()
  const { game } = useSelectedGame()
  const readAgain = useReadSubscribedAgain()
  return (
    <>
      <button type="button" onClick={() => game && void readAgain({ namespace, gameId: game.id })}>
        Read channels again
      </button>
      {children}
    </>
  )
}

const bell = () => document.querySelector<HTMLElement>('[title=Notification]')!
const count = (shown: string) => vi.waitFor(() => expect(bell().textContent).toBe(shown))
const cards = () => [...document.querySelectorAll('[role=tabpanel] li p')].map((card) => card.textContent)

test('deploys, clean-ups and playtests appear at once, and are counted until the member opens the panel', async () => {
  const { studio, hub, ada, comet, open } = await openPanelTest()
  const { world } = studio
  const playtest = comet.playtest('Boss fight').subscribe(ada)
  const build = comet.version('0.9').build({ platform: 'ps5' })
  const { row: track } = comet.channel('Nightly').track('Debug', build)
  const deploy = (room?: string) =>
    makeSampleDeployNotice(world, {
      trackId: track.id,
      results: { left: 'success', right: 'failed' },
      ...(room && { room }),
    })
  announcePlaytest(world, playtest.row)
  for (let at = 0; at < 50; at++)
    await NotificationConsoleProxyHelper.addNotification({ notification: deploy() })

  const page = await open()
  await count('51')
  const { sendToAll } = hub.bridge.makePublisher(SmartBuildChannels.initiateMaximumSchedule)
  sendToAll({ timestamp: Date.now() - 1000, status: 'queue' })
  sendToAll({ timestamp: Date.now(), status: 'running' })

  bell().click()
  await page.sees('Starting local cache size optimization')
  await page.sees('The local cache cleanup will begin shortly')
  await page.sees('"Boss fight" will start soon')
  await count('')
  await vi.waitFor(async () =>
    expect(await NotificationConsoleProxyHelper.countUnreadNotifications()).toBe(0),
  )
  expect(cards()).toHaveLength(53)

  await NotificationConsoleProxyHelper.addNotification({ notification: deploy('Test room') })
  await page.press('status.')
  await page.sees('Device group:Test room')
  await page.sees('rightFailed!')
  // The dialog covers the panel, which stays open.
  document.querySelector<HTMLElement>('[aria-modal] [title=Close]')!.click()
  await page.seesNot('Deployment Result')
  expect(cards()).toHaveLength(54)
  document.body.click()
  await page.seesNot('Deployment complete')
})

test('a member who leaves their last channel gets no more news of its playtest', async () => {
  const { studio, ada, comet, open } = await openPanelTest()
  const playtest = comet.playtest('Boss fight').subscribe(ada)
  announcePlaytest(studio.world, playtest.row)
  const page = await open(ReadChannelsAgain)
  await count('1')
  studio.world.subscriptions = []
  await page.press('Read channels again')
  await count('')
})

test('an invitation is accepted by following its channel, or declined', async () => {
  const { studio, ada, comet, open } = await openPanelTest()
  const [nightly, closed, followed] = ['Nightly', 'Closed', 'Followed'].map((name) => comet.channel(name))
  for (const channel of [nightly!, closed!, followed!]) channel.invite(ada)
  const ofAda = { gameId: comet.id, userId: ada.userId }
  // Without a channel, the invitation can't be answered.
  publishEvent(studio.world, 'user-invited-channel', { ...ofAda, payload: {} })

  const page = await open()
  await count('4')
  bell().click()
  await page.press('Invitation4')
  await page.sees('"Closed"')
  expect(cards()).toEqual(
    ['Followed', 'Closed', 'Nightly'].map((name) => `You have been invited to subscribe to "${name}"`),
  )
  const answer = async (name: string, invitation: string) => {
    const card = [...document.querySelectorAll('li')].find(({ textContent }) =>
      textContent.includes(invitation),
    )!
    const button = await vi.waitFor(() =>
      [...card.querySelectorAll('button')].find((other) => other.textContent === name)!,
    )
    button.focus()
    button.click()
    await vi.waitFor(() => expect(card.querySelector('button, [role=img]')).toBeNull())
    // Members who use the keyboard must not lose their place.
    expect(card.contains(document.activeElement)).toBe(true)
  }
  await answer('Decline', 'Closed')
  await count('3')

  // The member follows this channel already, from elsewhere in the hub.
  followed!.subscribe(ada)
  const reads = () => studio.requests.filter(({ path }) => path.endsWith('/channels/me')).length
  const readsBefore = reads()
  await answer('Subscribe', 'Followed')
  await vi.waitFor(() => expect(reads()).toBeGreaterThan(readsBefore))
  const pageOf = (channelId: string) =>
    `at ${generatePath(gameChannelPath.distribution, { gameId: comet.id, channelId })}`
  await page.sees(pageOf(followed!.row.id))
  expect(document.body.textContent).not.toContain('You have subscribed!')

  const gone = comet.channel('Gone').invite(ada)
  await page.sees('"Gone"')
  studio.world.channels = studio.world.channels.filter((channel) => channel !== gone.row)
  // The channel is deleted, so this only removes the invitation.
  await answer('Subscribe', 'Gone')

  await answer('Subscribe', 'Nightly')
  await page.sees(pageOf(nightly!.row.id))
  await page.sees('You have subscribed!')
  await count('1')
})
