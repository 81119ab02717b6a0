/** Test accounts of a game platform. A member can start a game signed in with one of them. */
import { list, literal, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { confidential } from '../../../shared/request/confidential.ts'

export const AccountCodec = confidential(
  record({ t: literal('email-password'), email: text, password: text }, 'TestAccount'),
)
export type Account = TypeOf<typeof AccountCodec>

export const AccountsCodec = record({ accounts: list(AccountCodec) }, 'TestAccounts')

/** In display order. E-mails are unique. */
export type Accounts = readonly Account[]
export type AccountChange = (accounts: Accounts) => Accounts

type Credentials = Pick<Account, 'email' | 'password'>

export const makeAccount = ({ email, password }: Credentials): Account => ({
  t: 'email-password',
  email,
  password,
})

export const addAccount =
  (added: Credentials): AccountChange =>
  (accounts) => [makeAccount(added), ...accounts]

export const removeAccount =
  (email: string): AccountChange =>
  (accounts) =>
    accounts.filter((account) => account.email !== email)

export const pushAccountToTop =
  (email: string): AccountChange =>
  (accounts) => [
    ...accounts.filter((account) => account.email === email),
    ...accounts.filter((account) => account.email !== email),
  ]

/** Changes the password and moves the account to the top, since its sign-in has just worked. */
export const editAccount =
  (edited: Credentials): AccountChange =>
  (accounts) =>
    pushAccountToTop(edited.email)(
      accounts.map((account) => (account.email === edited.email ? makeAccount(edited) : account)),
    )
