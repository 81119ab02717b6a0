import { expect, test } from 'vitest'

import type { Assignee } from '../sharing/assignees.ts'
import { choose, listRecipients, nameUnreached } from './invitees.ts'

const person = (name: string): Assignee => ({
  id: name,
  name,
  label: `${name}@fair.example`,
  type: 'user',
})
const group = (name: string, ...members: string[]): Assignee => ({
  id: name,
  name,
  label: members.length,
  type: 'group',
  members: members.map(person),
})
const [ada, luis, mina] = ['ada', 'luis', 'mina'].map(person)
const [testers, players] = [group('testers', 'luis', 'mina'), group('players', 'mina', 'ravi')]

test.each([
  ['two people', [ada, luis], ['ada', 'luis'], ['ada', 'luis']],
  ['the same person twice', [ada, ada], ['ada'], ['ada']],
  [
    'a group after two of its members',
    [luis, ada, mina, testers],
    ['ada', 'testers'],
    ['ada', 'luis', 'mina'],
  ],
  ['a member of a chosen group', [testers, luis], ['testers'], ['luis', 'mina']],
  ['two groups with a member in both', [testers, players], ['testers', 'players'], ['luis', 'mina', 'ravi']],
])('choosing %s invites everybody once', (_, added, chosen, recipients) => {
  const left = added.reduce<readonly Assignee[]>((others, one) => choose(others, one!), [])
  expect(left.map(({ id }) => id)).toEqual(chosen)
  expect(listRecipients(left).map((one) => one.recipient_user_id)).toEqual(recipients)
})

test('if many invitations fail, a few names are listed', () => {
  const errors = Array.from({ length: 7 }, (_, at) => ({
    recipient_username: at === 0 ? '' : `Tester ${at}`,
    recipient_email_address: `tester${at}@fair.example`,
  }))
  expect(nameUnreached(errors)).toBe(
    'tester0@fair.example, Tester 1, Tester 2, Tester 3, Tester 4 and 2 more',
  )
})
