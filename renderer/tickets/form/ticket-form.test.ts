/*
 * Checks how form values become request values: custom fields by their schema, links by the chosen
 * direction, and summaries by length. The functions are called directly, without drawing the form.
 */
import { expect, test } from 'vitest'

import { makeSummary } from '../ticket-texts.ts'
import { emptyForm, makeIssueLink, toFieldValue } from './ticket-form.ts'

/**
 * The label differs from the value, so a test fails if the label is sent.
 */
const option = (value: string) => ({ label: `The ${value}`, value })

// Each row holds the schema type, the item type, the entry and the expected value part. Null means
// that the field is not sent. The date "05/03/27" is read with the day first, giving 5 March 2027.
test.each([
  ['string', '', 'text', { value_string: 'text' }],
  ['number', '', '12.5', { value_number: 12.5 }],
  ['number', '', '', null],
  ['date', '', '05/03/27', { value_string: '2027-03-05' }],
  ['date', '', '2027-03-05T00:00:00Z', { value_string: '2027-03-05' }],
  ['object', '', [option('7')], { value_string: '7' }],
  ['array', 'object', [option('7'), option('8')], { value_array_string: ['7', '8'] }],
  ['array', 'number', [option('7')], { value_array_number: [7] }],
  ['array', 'string', [], { value_array_string: [] }],
])(
  'a field of the type "%s" with the item type "%s" is sent in the right format',
  (schema_type, schema_items, entry, value) => {
    const default_value = { id: '', name: '' }
    const field = { key: 'k', name: 'Field', schema_type, schema_items, allowed_values: null, default_value }
    // A null row is compared as null itself, and the others get the field's own keys added.
    expect(toFieldValue(field, entry)).toEqual(value && { key: 'k', schema_type, schema_items, ...value })
  },
)

const type = { id: '4', name: 'Duplicate', inward: 'is duplicated by', outward: 'duplicates' }
const ticket = { id: '1', key: 'GAME-1', url: '', summary: 'A. b' }

test.each([
  ['is duplicated by', 'GAME-1', ''],
  ['duplicates', '', 'GAME-1'],
])('a new ticket that %s another one gets the right link', (text, inward_issue_key, outward_issue_key) => {
  // The id of the link type is not part of the request, so it is taken out before the comparison.
  const { id: _, ...words } = type
  expect(makeIssueLink({ ...emptyForm, ticket, linkDirection: { type, text } })).toEqual({
    ...words,
    inward_issue_key,
    outward_issue_key,
  })
})

test('a link without a type contains only the keys', () => {
  expect(makeIssueLink({ ...emptyForm, ticket })).toEqual({
    inward_issue_key: 'GAME-1',
    outward_issue_key: '',
  })
  expect(makeIssueLink(emptyForm)).toBeNull()
})

test('a summary is a single line, and is cut to the length that the tracker allows', () => {
  // Line breaks are removed without a space in their place, hence "Outof".
  expect(makeSummary(' Out\r\nof memory\n')).toBe('Outof memory')
  expect(makeSummary('x'.repeat(254))).toBe('x'.repeat(254))
  // 252 characters and three dots make 255 in total.
  expect(makeSummary('x'.repeat(255))).toBe(`${'x'.repeat(252)}...`)
})
