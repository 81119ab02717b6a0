import { expect, test } from 'vitest'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import { LoadError } from '../../../shared/frame/named-states.ts'
import {
  FetchErrorDecode,
  FetchErrorNetwork,
  FetchErrorWithResponse,
  MissingSessionError,
} from '../../../shared/request/failures.ts'
import { installPageShell } from '../../foundation/testing/page-shell.ts'
import { makeAccountStore } from './account-store.ts'
import { addAccount, editAccount, makeAccount, pushAccountToTop, removeAccount } from './accounts.ts'
import type { Accounts } from './accounts.ts'
import { explainLogin, judgeLogin } from './logins.ts'

const owner = { userId: 'ada', namespace: 'north' }
const named = (...emails: string[]): Accounts =>
  emails.map((email) => makeAccount({ email, password: `secret of ${email}` }))
const emailsOf = (accounts: Accounts) => accounts.map(({ email }) => email).join(' ')

interface Machine {
  stored?: unknown
  /** The system's encryption and decryption. Null if it can't. */
  protect?: (plain: string) => string | null
  unprotect?: (text: string) => string | null
}

function useMachine({ stored, protect = btoa, unprotect = atob }: Machine) {
  const saved: string[] = []
  installPageShell({
    async invoke(name, value) {
      if (name.endsWith('/protect')) return protect(value as string)
      if (name.endsWith('/unprotect')) return unprotect(value as string)
      if (name.endsWith('savePersistentNamedStateAsync')) saved.push((value as { data: string }).data)
      const text = saved.at(-1)
      return text ? right(text) : (stored ?? left(LoadError.make('ENOENT')))
    },
  })
  return saved
}

test('accounts are stored encrypted', async () => {
  const saved = useMachine({})
  const store = makeAccountStore()
  const [first] = named('a@x')
  await Promise.all([
    store.change(owner, addAccount(first!)),
    store.change(owner, addAccount(named('b@x')[0]!)),
  ])
  expect(saved.join()).not.toContain('secret')
  expect(await makeAccountStore().read(owner)).toEqual(right(named('b@x', 'a@x')))
})

test('without encryption, accounts stay in memory', async () => {
  const saved = useMachine({ protect: () => null })
  const store = makeAccountStore()
  expect(await store.change(owner, addAccount(named('a@x')[0]!))).toEqual(right(named('a@x')))
  expect(saved).toEqual([])
  expect(await makeAccountStore().read(owner)).toEqual(right([]))
})

test.each<[string, Machine]>([
  ['a store that can’t be read at the moment', { stored: left(LoadError.make(null)) }],
  ['a store that another user of the system has encrypted', { stored: right('x'), unprotect: () => null }],
])('%s is never overwritten', async (_, machine) => {
  const saved = useMachine(machine)
  const outcome = await makeAccountStore().change(owner, addAccount(named('a@x')[0]!))
  expect([isLeft(outcome), saved]).toEqual([true, []])
})

test.each([
  ['added', addAccount({ email: 'd', password: '' }), 'd a b c'],
  ['removed', removeAccount('b'), 'a c'],
  ['moved', pushAccountToTop('c'), 'c a b'],
  ['edited', editAccount({ email: 'b', password: 'new' }), 'b a c'],
])('when an account is %s, the others keep their order', (_, change, after) =>
  expect(emailsOf(change(named('a', 'b', 'c')))).toBe(after),
)

const refusal = (code: number, errorCode?: number) =>
  left(FetchErrorWithResponse.make({ code, url: '', detail: JSON.stringify({ errorCode }) }))

test.each([
  [right(null), 'valid', ''],
  [refusal(400, 1180205406), 'invalid', 'Invalid email or password'],
  [refusal(400, 1180205403), 'invalid', 'Invalid client configuration'],
  [refusal(499), 'invalid', 'Invalid due to unknown error'],
  [refusal(503), 'unclear', 'Server responded with invalid data.'],
  [left(FetchErrorNetwork.make({})), 'unclear', 'Cannot connect to server'],
  [left(FetchErrorDecode.make({})), 'unclear', 'Server responded with invalid data.'],
  [left(MissingSessionError.make(null)), 'unclear', 'Server responded with invalid data.'],
])('the login %j is %s: %s', (result, verdict, line) =>
  expect([judgeLogin(result), explainLogin(result)]).toEqual([verdict, line]),
)
