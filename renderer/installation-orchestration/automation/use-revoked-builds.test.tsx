import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { tellToUninstall } from '../../../studio/world/channel-news.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { useSubscribedEvent, WebSocketProvider } from '../../page-shell/events/events.ts'
import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { RevokedBuilds } from './use-revoked-builds.ts'

function Known() {
  const { distribution } = useSubscribedChannels().data
  const isListening = useSubscribedEvent().userRemoteUninstallBuild?.isSubscribed
  return (
    <p>{`follows ${distribution.map(({ name }) => name).join()}, ${isListening ? 'listening' : 'deaf'}`}</p>
  )
}

test.each([
  { told: 'before', leadsTo: 'discover' },
  { told: 'while', leadsTo: 'distribution' },
])(
  'a member who has lost a channel $told opening its page ends up at "$leadsTo"',
  async ({ told, leadsTo }) => {
    const { studio, open } = await startScreenTest()
    const { world } = studio
    const luis = world.member('Luis Ferreira', 'qa')
    const comet = world.game('Comet')
    const { row } = comet.channel('Nightly', { public: false }).subscribe(luis)
    const revoke = () => {
      studio.faults.every(`GET */channels/${row.id}*`, { status: 403 })
      tellToUninstall(world, row, [luis.userId])
    }

    if (told === 'before') revoke()
    const at = generatePath(gameChannelPath.distribution, { gameId: comet.id, channelId: row.id })
    const feature = { gameWorkers: [RevokedBuilds, Known] }
    const page = await open(feature, { as: luis, at, providers: [WebSocketProvider] })
    await page.sees('follows Nightly, listening')
    if (told === 'while') {
      const isRead = () => studio.requests.some(({ path }) => path.endsWith('/channels/me'))
      studio.requests.splice(0)
      revoke()
      await vi.waitFor(() => expect(isRead()).toBe(true), 60_000)
    }
    await page.sees(`/channels/${leadsTo}`)
  },
)
