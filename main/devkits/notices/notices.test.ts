import { expect, test } from 'vitest'

import { channels } from '../../../shared/devkits/notices/channels.ts'
import { startTestHub } from '../../../test/harness/hub.ts'

test('notices are kept in their order, and marked as read', async () => {
  const hub = await startTestHub()
  const { ask, hear } = hub.page
  const added = hear(channels.onAdd)
  const read = hear(channels.onMarkAsRead)
  // What a notice says of its own state counts for nothing.
  const notice = {
    type: 'deployment_completed' as const,
    payload: [],
    devkitDevice: { type: 'device' as const, id: 'left' },
    isRead: true,
  }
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
  await hub.stop()
})
