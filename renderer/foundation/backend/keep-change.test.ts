import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import type { Session } from '../../../shared/session/session.ts'
import { editNow } from './over-the-record.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

interface Channel {
  name: string
  description: string
  viewers: string[]
}
const opened: Channel = { name: 'Nightly', description: '', viewers: ['ada', 'luis'] }

function openStudio() {
  const studio = { record: opened, userId: 'ada' as string | null, isDown: false, onRepaired: vi.fn() }
  const param = APIAsyncParam.provideBaseUrlAndSession({ urls: {} as never, session: null })
  const apiAsyncParam = {
    ...param,
    getSessionFn: async () => (studio.userId ? ({ user_id: studio.userId } as Session) : null),
  }
  const edit = (wanted: Partial<Channel>, begun: Partial<Channel> = opened) =>
    editNow<Channel, Partial<Channel>, null>({
      read: async () =>
        studio.isDown
          ? left(FetchErrorWithResponse.make({ code: 500, url: '' }))
          : right(structuredClone(studio.record)),
      begun,
      wanted,
      kept: { apiAsyncParam, record: 'Nightly', onRepaired: studio.onRepaired },
      async write(record) {
        studio.record = record
        return right(null)
      },
    })
  return { studio, edit }
}
type Opened = ReturnType<typeof openStudio>

const describing = { ...opened, description: 'Every night' }

/** Events by their time, in milliseconds after the member has saved. */
type Course = Readonly<Record<number, (opened: Opened) => unknown>>
const colleagueSaves =
  (record: Channel) =>
  ({ studio }: Opened) => {
    studio.record = record
  }

test.each<[string, wanted: Partial<Channel>, Course, Partial<Channel>, repairs: number]>([
  ['stays when nobody else saves', { name: 'Gold' }, {}, { name: 'Gold' }, 0],
  [
    'is repeated when a colleague’s save at the same moment has undone it',
    { name: 'Gold' },
    { 400: colleagueSaves(describing) },
    { ...describing, name: 'Gold' },
    1,
  ],
  [
    'to a list is repeated, too',
    { viewers: ['ada', 'mina'] },
    { 400: colleagueSaves({ ...opened, viewers: ['ada', 'luis', 'petra'] }) },
    { viewers: ['ada', 'petra', 'mina'] },
    1,
  ],
  [
    'is repeated twice at most',
    { name: 'Gold' },
    { 400: colleagueSaves(opened), 900: colleagueSaves(opened), 1400: colleagueSaves(opened) },
    opened,
    2,
  ],
  [
    'keeps the colleague’s own texts and restores the rest',
    { name: 'Gold', description: 'Best of the week' },
    { 400: colleagueSaves({ ...opened, name: 'Silver' }) },
    { name: 'Silver', description: 'Best of the week' },
    1,
  ],
  [
    'is not repeated once the member has changed the same record again',
    { name: 'Gold' },
    { 400: ({ edit }) => edit({ name: 'Nightly' }, { name: 'Gold' }) },
    opened,
    0,
  ],
  [
    'is not repeated after a sign-out',
    { name: 'Gold' },
    { 300: colleagueSaves(opened), 400: ({ studio }) => (studio.userId = null) },
    opened,
    0,
  ],
  [
    'is not repeated by the next member',
    { name: 'Gold' },
    { 300: colleagueSaves(opened), 400: ({ studio }) => (studio.userId = 'luis') },
    opened,
    0,
  ],
  [
    'is not repeated after the machine has slept',
    { name: 'Gold' },
    { 300: colleagueSaves(opened), 400: () => vi.setSystemTime(Date.now() + 3_600_000) },
    opened,
    0,
  ],
  [
    'stays when the check fails',
    { name: 'Gold' },
    { 300: colleagueSaves(opened), 400: ({ studio }) => (studio.isDown = true) },
    opened,
    0,
  ],
])('a change %s', async (_, wanted, course, expected, repairs) => {
  const studioAndEdit = openStudio()
  const { studio, edit } = studioAndEdit
  for (const [ms, happens] of Object.entries(course))
    setTimeout(() => void happens(studioAndEdit), Number(ms))
  // The answer comes before the later check: no time has passed yet.
  expect(await edit(wanted)).toEqual(right(null))
  expect(studio.record).toEqual({ ...opened, ...wanted })
  await vi.runAllTimersAsync()
  expect(studio.record).toEqual({ ...opened, ...expected })
  expect(studio.onRepaired).toHaveBeenCalledTimes(repairs)
})
