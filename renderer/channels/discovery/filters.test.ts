/*
 * Checks as tables of input and result how the type and status filters change each other: toggling
 * a status, choosing a type, and which statuses a type offers.
 */
import { expect, test } from 'vitest'

import { chooseType, isStatusOffered, statusFilterTypes, toggleDiscoveryStatus } from './filters.ts'

/**
 * Sort and search are the same on both sides of each comparison, so the tests also fail if a
 * function under test changes them.
 */
const filters = (type: string, status: string) => ({ type, status, sort: 'name:asc', search: 'ferry' })

test.each([
  ['all', '', 'upcoming', 'playtest', 'upcoming'],
  ['playtest', 'open', 'upcoming', 'playtest', 'open,upcoming'],
  ['playtest', 'open,upcoming', 'open', 'playtest', 'upcoming'],
  ['playtest', 'open,upcoming', 'archived', 'playtest', 'archived'],
  ['distribution', '', 'archived', 'distribution', 'archived'],
  ['all', 'archived', 'open', 'playtest', 'open'],
  ['playtest', 'open', 'open', 'playtest', ''],
])(
  'with channel type "%s" and status "%s", a click on %s gives type "%s" and status "%s"',
  (type, status, picked, nextType, next) => {
    expect(toggleDiscoveryStatus(filters(type, status), picked)).toEqual(filters(nextType, next))
  },
)

test.each([
  ['archived', 'archived'],
  ['open', ''],
  ['upcoming,completed', ''],
])('choosing distribution channels changes the status "%s" to "%s"', (status, next) => {
  // The same starting status is tried with both types: "open" is dropped for distribution channels
  // but kept for playtests.
  expect(chooseType(filters('all', status), 'distribution')).toEqual(filters('distribution', next))
  expect(chooseType(filters('all', status), 'playtest')).toEqual(filters('playtest', status))
})

test('the only status of distribution channels is "archived"', () => {
  const offered = (type: string) =>
    statusFilterTypes.filter(({ value }) => isStatusOffered(value, type)).length
  // Type "all" still offers the five statuses, since it includes playtests.
  expect([offered('distribution'), offered('all')]).toEqual([1, 5])
})
