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
  ['numbers as names', JSON.stringify({ z: 1, ...Object.fromEntries(entries.entries()), a: longText })],
  ['spaces', JSON.stringify({ a: [entries, longText], b: [] }, null, 3)],
  ['a name that comes twice', `{"a": ${large}, "b": ${large}, "a": 1}`],
  ['a name with a meaning', `{"__proto__": ${large}, "b": {"__proto__": 1}}`],
  ['a long text', JSON.stringify(longText)],
  ['a number', '12'],
  ['deep lists', `${'['.repeat(20)}${large}${']'.repeat(20)}`],
])('%s', async (_, text) => {
  const value = await parseLargeJson(text)
  expect(JSON.stringify(value) === JSON.stringify(JSON.parse(text))).toBe(true)
})

test.each<[string, string]>([
  ['nothing', ''],
  ['a cut end', large.slice(0, -1)],
  ['a cut text', record.slice(0, 70_000)],
  ['more behind it', `${large}]`],
  ['another bracket', `${large.slice(0, -1)}}`],
  ['another bracket behind a large entry', `[${large}}`],
  ['a comma too many', `[${large},]`],
  ['a comma too many in front', `[,${large}]`],
  ['two commas', `[${large},,${large}]`],
  ['no comma', `[${large} ${large}]`],
  ['no colon', `{"a" ${large}}`],
  ['no name', `{${large}}`],
])('with %s it is refused', async (_, text) => {
  await expect(parseLargeJson(text)).rejects.toThrow(SyntaxError)
})
