import { expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { deleteIfStill, editNow } from './over-the-record.ts'

interface Channel {
  name: string
  archived: boolean
  viewers: string[]
}
const opened: Channel = { name: 'Nightly', archived: false, viewers: ['ada', 'luis'] }
const refused = (code: number) => left(FetchErrorWithResponse.make({ code, url: '' }))
const sign = (name: string) => ({ left: { load: { sign: name } } })

test.each<[string, now: Partial<Channel>, wanted: Partial<Channel>, saved: Partial<Channel> | null]>([
  ['keeps what colleagues changed', { name: 'Daily' }, { archived: true }, { name: 'Daily', archived: true }],
  ['accepts a colleague’s identical change', { name: 'Daily' }, { name: 'Daily' }, { name: 'Daily' }],
  ['is refused when a colleague has changed the same text', { name: 'Daily' }, { name: 'Weekly' }, null],
  [
    'merges lists',
    { viewers: ['luis', 'mina'] },
    { viewers: ['ada', 'petra'] },
    { viewers: ['mina', 'petra'] },
  ],
])('an edit %s', async (_, now, wanted, saved) => {
  const write = vi.fn(async (record: Channel) => right(record))
  const read = async () => right({ ...opened, ...now })
  const result = await editNow<Channel, Channel, Channel>({
    read,
    begun: opened,
    wanted: { ...opened, ...wanted },
    write,
  })
  if (saved) return expect(result).toEqual(right({ ...opened, ...now, ...saved }))
  expect(result).toMatchObject(sign('ChangedMeanwhileError'))
  expect(write).not.toHaveBeenCalled()
})

test('an edit sends nothing when the record cannot be read', async () => {
  const write = vi.fn()
  const edit = { read: async () => refused(500), begun: { name: 'a' }, wanted: { name: 'b' }, write }
  expect(await editNow(edit)).toMatchObject(sign('FetchErrorWithResponse'))
  expect(write).not.toHaveBeenCalled()
})

test.each([
  [
    'the record that the member was asked about',
    right({ ...opened, archived: true }),
    right(null),
    1,
    right(null),
  ],
  ['no record that has changed since', right(opened), right(null), 0, sign('ChangedMeanwhileError')],
  ['a record that is already gone', refused(404), right(null), 0, right(null)],
  [
    'a record that disappears at the same moment',
    right({ ...opened, archived: true }),
    refused(404),
    1,
    right(null),
  ],
  ['no record that it cannot read', refused(500), right(null), 0, sign('FetchErrorWithResponse')],
])('a deletion deletes %s', async (_, record, answer, calls, outcome) => {
  const act = vi.fn(async () => answer)
  const read = async () => record
  expect(await deleteIfStill({ read, isStill: ({ archived }) => archived, act })).toMatchObject(outcome)
  expect(act).toHaveBeenCalledTimes(calls)
})
