import { expect, test } from 'vitest'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import { followMember, whenSomebodyElseComes } from './follow-member.ts'
import type { SessionManager } from './session.ts'

type Session = Awaited<ReturnType<SessionManager['safeGetSession']>>

/** Signs in one member of the list after the other. Null means that nobody is signed in. */
async function passThrough(members: (string | null)[], follow: (manager: SessionManager) => void) {
  const [first, ...others] = members.map((user_id) => (user_id ? ({ user_id } as Session) : null))
  const events: SessionManager['events'] = new BaseAppEvent()
  follow({ events, safeGetSession: async () => first ?? null } as SessionManager)
  await new Promise(setImmediate)
  for (const session of others) events.emit('sessionChange', session)
}

test('a member is reported once, however often their token is renewed', async () => {
  const told: (string | null)[] = []
  await passThrough(['ada', 'ada', null, null, 'ada', 'ben'], (manager) =>
    followMember(manager, (userId) => told.push(userId)),
  )
  expect(told).toEqual(['ada', null, 'ada', 'ben'])
})

test.each([
  [['ada', 'ben'], 1],
  [['ada', null, 'ben'], 1],
  [['ada', null, 'ada'], 0],
  [[null, 'ada'], 0],
])('signing in %j removes the data of the previous member %i times', async (members, times) => {
  let forgotten = 0
  await passThrough(members, (manager) => whenSomebodyElseComes(manager, () => (forgotten += 1)))
  expect(forgotten).toBe(times)
})
