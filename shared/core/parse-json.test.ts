import { expect, test } from 'vitest'

import { parseLargeJson } from './parse-json.ts'

const entries = Array.from({ length: 3000 }, (_, at) => ({
  [`"${at}\\`]: [at, { 'ä,]}\\"': '\\' }],
  b: null,
}))
const byName = Object.fromEntries(entries.map((entry, at) => [`Data/${at}"`, entry]))
const longText = '\\"{[,'.repeat(30_000)
const large = JSON.stringify(entries)
const record = JSON.stringify(byName)

test.each<[string, string]>([
  ['a list', large],
  ['a record', record],
  ['lists in records in lists', JSON.stringify([1, { a: byName, b: [], c: entries }, [[[entries]]], 2])],
  ['numeric keys', JSON.stringify({ z: 1, ...Object.fromEntries(entries.entries()), a: longText })],
  ['indented JSON', JSON.stringify({ a: [entries, longText], b: [] }, null, 3)],
  ['a duplicate key', `{"a": ${large}, "b": ${large}, "a": 1}`],
  ['the key __proto__', `{"__proto__": ${large}, "b": {"__proto__": 1}}`],
  ['a long string', JSON.stringify(longText)],
  ['a number', '12'],
  ['deeply nested lists', `${'['.repeat(20)}${large}${']'.repeat(20)}`],
])('parses %s like JSON.parse', async (_, text) => {
  const value = await parseLargeJson(text)
  expect(JSON.stringify(value) === JSON.stringify(JSON.parse(text))).toBe(true)
})

test.each<[string, string]>([
  ['an empty text', ''],
  ['a missing closing bracket', large.slice(0, -1)],
  ['a text that ends early', record.slice(0, 70_000)],
  ['an additional bracket at the end', `${large}]`],
  ['a wrong closing bracket', `${large.slice(0, -1)}}`],
  ['a wrong closing bracket after a large entry', `[${large}}`],
  ['a trailing comma', `[${large},]`],
  ['a leading comma', `[,${large}]`],
  ['two commas', `[${large},,${large}]`],
  ['a missing comma', `[${large} ${large}]`],
  ['a missing colon', `{"a" ${large}}`],
  ['a missing key', `{${large}}`],
])('throws a SyntaxError for %s', async (_, text) => {
  await expect(parseLargeJson(text)).rejects.toThrow(SyntaxError)
})
