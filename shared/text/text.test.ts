import { describe, expect, test } from 'vitest'

import { extractTextBetweenDashes } from './framed-sections.ts'
import { validateLength } from './length.ts'
import { parseMentions } from './mentions.ts'
import { getCurrentTimestamp } from './local-time.ts'
import { formatBigNumber, formatNumber, formatSeconds } from './numbers.ts'
import { getSortByParam, removeSearchParameter } from './query.ts'
import { convertBytes, convertUnitIntoBytes, formatKiloBytes, getBytesFormattedValue } from './sizes.ts'
import { sliceUUID, toSnakeCase } from './strings.ts'
import { combinePaths, combineURL, combineURLPaths } from './urls.ts'

test.each([
  [formatKiloBytes(0), '0 KB'],
  [formatKiloBytes(1024), '1 MB'],
  [formatKiloBytes(1024 ** 4 * 3), '3072 TB'],
  [formatKiloBytes(0.25), '0.25 KB'],
  [getBytesFormattedValue(1536), { formattedBytes: 1.5, unit: 'KB' }],
  [convertUnitIntoBytes(1.5, 'gb'), 1_610_612_736],
  [
    convertBytes({ bytes: 1536 }),
    { convertedByte: 1.5, convertedUnit: 'KB', bytes: 1536, kiloBytes: 1.5, megaBytes: 0, gigaBytes: 0 },
  ],
  [formatBigNumber(999), '999.0'],
  [formatBigNumber(1500), '1.5k'],
  [formatBigNumber(150_000), '150k'],
  [formatBigNumber(999_999), '1.0M'],
  [formatNumber(999), '999'],
  [formatNumber(1000), '1.0k'],
  [formatNumber(-1234), '-1,234'],
  [formatSeconds(59.9), '59s'],
  [formatSeconds(90_061), '1d1h1m1s'],
  [formatSeconds(86_400), '1d'],
  [sliceUUID('1234-5678-9abc'), '1234-5678'],
  [toSnakeCase('gameVersionId'), 'game_version_id'],
  [getSortByParam(true, '?sortBy=createdAt:desc'), 'created_at:desc'],
  [getSortByParam(true, '?sortBy=name'), undefined],
  [removeSearchParameter('/builds?page=2', 'page'), '/builds?'],
  [parseMentions('hi @[Ann](u-1).'), ['hi ', { type: '@', label: 'Ann' }, '.']],
  [parseMentions('mail me @home'), ['mail me @home']],
  [parseMentions('#[a]()b](c)'), [{ type: '#', label: 'a]()b' }]],
])('a value is converted to %j', (result, expected) => expect(result).toEqual(expected))

test('a text full of brackets is searched for mentions quickly', () => {
  const text = '@[a]('.repeat(20_000)
  expect(parseMentions(text)).toEqual([text])
})

test('an unknown size unit throws an error', () => {
  expect(() => convertUnitIntoBytes(1, 'PB')).toThrow('Unsupported unit: PB')
})

describe('joining URLs', () => {
  test.each([
    [combinePaths('a', ''), 'a/'],
    [combinePaths('', 'a'), '/a'],
    [combinePaths('/a//b/', '/c'), 'a//b/c'],
    [combineURLPaths('https://x.test/api/', '/iam/v3/', 'users'), 'https://x.test/api/iam/v3/users'],
    [combineURLPaths('https://x.test', 'iam', 'users?'), 'https://x.test/iam/users?'],
    [combineURL({ urlString: 'https://x.test', paths: 'a', params: { a: null } }), 'https://x.test/a?'],
    [
      combineURL({ urlString: 'https://x.test', paths: 'a', params: { q: 'x y', n: 0 } }),
      'https://x.test/a?q=x+y&n=0',
    ],
  ])('gives %s', (result, expected) => expect(result).toBe(expected))

  test('an empty first piece never changes the host', () => {
    expect(new URL(combineURLPaths('https://x.test', '', 'evil.test/a')).host).toBe('x.test')
  })
})

test.each([
  ['---\nSystem\n---\ncpu: 8\n---\nGame\n---\nfps', ['system', 'game']],
  ['--\nA\n--\n\n--', ['a']],
  ['--\nA\n--', []],
  ['--\nA\n--\n--\nB\n--\ntext', ['b']],
])('the sections of %j are %j', (output, titles) => expect(extractTextBetweenDashes(output)).toEqual(titles))

test('lengths are checked against their limits, and contradicting limits throw an error', () => {
  expect(validateLength('', { isRequired: false })).toBeNull()
  expect(validateLength('x'.repeat(257))).toBe('exceedLengthLimit')
  expect(() => validateLength('abc', { min: 5, max: 3 })).toThrow('invalidOption')
})

test('a time stamp shows the local date', () => {
  const now = new Date(2024, 2, 5, 0, 7, 3, 42).getTime()
  expect(getCurrentTimestamp(now)).toMatch(/^2024-03-05 00:07:03\.042 \([+-]\d\d:\d\d\)$/)
})
