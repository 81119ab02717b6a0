import { expect, test } from 'vitest'

import { channels } from '../../../shared/devkits/notices/channels.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { Member } from '../../../studio/world/rows.ts'
import { startTestHub } from '../../../test/harness/hub.ts'

// The hub ignores the state that a new notice claims to have.
const notice = {
  type: 'deployment_completed' as const,
  payload: [],
  devkitDevice: { type: 'device' as const, id: 'left' },
  isRead: true,
}

test('notices keep their order, and can be marked as read', async () => {
  const hub = await startTestHub()
  const { ask, hear } = hub.page
  const added = hear(channels.onAdd)
  const read = hear(channels.onMarkAsRead)
  for (const trackId of ['one', 'two', 'three'])
    await ask(channels.addNotification, { notification: { ...notice, trackId } })
  const ids = added.all.map(({ id }) => id)
  expect(new Set(ids).size).toBe(3)
  await ask(channels.markAsRead, { notificationId: ids[1]! })
  await ask(channels.markAsRead, { notificationId: 'unknown' })
  expect(read.all).toEqual([{ ...added.all[1]!, isRead: true }])
  expect(await ask(channels.countUnreadNotifications, null)).toBe(2)
  const notices = await ask(channels.listNotification, null)
  expect(Object.entries(notices).map(([id, { trackId, isRead }]) => [id, trackId, isRead])).toEqual([
    [ids[0], 'one', false],
    [ids[1], 'two', true],
    [ids[2], 'three', false],
  ])
  await ask(channels.markAllAsRead, { notificationIds: ids })
  expect(await ask(channels.countUnreadNotifications, null)).toBe(0)
  await hub.stop()
})

test('notices are lost when another member signs in, but not at a forced sign-out', async () => {
  const studio = await startStudio()
  const hub = await startTestHub({ studio: { buildVars: studio.hubVars } })
  const { ask } = hub.page
  const [ada, bob] = [studio.world.member('Ada Brandt'), studio.world.member('Bob Castell')]
  const signIn = (member: Member) =>
    ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn(member))!)
  const count = () => ask(channels.countUnreadNotifications, null)

  await signIn(ada)
  await ask(channels.addNotification, { notification: { ...notice, trackId: 'one' } })
  await signIn(ada)
  await ask(SessionManagerChannels.clearSession, null)
  await signIn(ada)
  expect(await count()).toBe(1)
  await signIn(bob)
  expect(await count()).toBe(0)
  await hub.stop()
  await studio.stop()
})
