import { expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { judgeEntry, makeEntry } from './share-entries.ts'
import type { ShareEntry } from './share-entries.ts'

const entriesOf = (...addresses: string[]) =>
  addresses.reduce<ShareEntry[]>((entries, address) => [...entries, makeEntry(address, entries)], [])

const ten = Array.from({ length: 10 }, (_, at) => `member${at}@fair.example`)

test.each([
  ['a good address', [' ada@fair.example '], null],
  ['no address', ['ada'], 'invalidFormat'],
  ['a duplicate with other capitals', ['ada@fair.example', 'Ada@Fair.example'], 'duplicated'],
  ['the eleventh', [...ten, 'ada@fair.example'], 'max'],
  ['the eleventh, and a duplicate', [...ten, ten[0]!], 'max'],
])('the error of a typed entry that is %s', (_, addresses, error) =>
  expect(entriesOf(...addresses).at(-1)?.error ?? null).toBe(error),
)

const refusal = (errorCode: number) =>
  left(
    FetchErrorWithResponse.make({
      code: 404,
      url: '',
      detail: JSON.stringify({ errorCode, errorMessage: '' }),
    }),
  )

test.each([
  ['of the studio', right({ namespace: 'home' }), { isExternalUser: false, error: null }],
  ['of another studio', right({ namespace: 'away' }), { isExternalUser: true, error: null }],
  ['without an account', refusal(20008), { isExternalUser: true, error: null }],
  ['that cannot be looked up', refusal(20000), { isExternalUser: false, error: 'invalid' }],
])('the account of an address %s is recognised', (_, found, judgement) => {
  const [entry] = entriesOf('ada@fair.example')
  expect(judgeEntry(entry!, found, 'home')).toMatchObject(judgement)
})
