import { expect, test } from 'vitest'

import { optional, record, text } from '../../../shared/core/codec.ts'
import { left, right } from '../../../shared/core/result.ts'
import { PS4DeviceCodec } from '../../../shared/devkits/ps4/records.ts'
import { checkListing } from '../ps4/orbis-ctrl.ts'
import { makeProgressReader } from '../ps5/progress.ts'
import { readImage } from './image-info.ts'
import { flag, quotedName, readRecords, strToStrList, word, wordIfKnown } from './text-records.ts'

test.each([
  ['no dash line', 'A: 1\n\nB: 2', [['A: 1', 'B: 2']]],
  ['lines that end as on Windows', '- A: 1\r\n  B: 2\r\n- A: 3\r\n', [['A: 1', 'B: 2'], ['A: 3']]],
  ['dashes inside a block', '- A: 1\n  - PID: 2\n-\n- A: 3', [['A: 1', '- PID: 2'], ['A: 3']]],
  ['nothing', ' \r\n', []],
])('output with %s is split into blocks', (_, output, blocks) => {
  expect(strToStrList(output)).toEqual(blocks)
})

const DEVICE = `- Default: TRUE
  Host: 10.0.0.5 : 8080
  Name: <unknown>
  MacAddress: 00-01
  PowerStatus: POWER_STATUS_ON
  ConnectionInfo: mina@PAINTING-2
`

test.each([
  [
    'gets the part of a value before a second colon',
    DEVICE,
    [{ default: true, host: '10.0.0.5', name: null }],
  ],
  ['gets the last value of a repeated field', `${DEVICE}  Host: 10.0.0.6`, [{ host: '10.0.0.6' }]],
  ['with a flag that is neither true nor false is left out', DEVICE.replace('TRUE', 'yes'), []],
  ['with an unknown power status is left out', DEVICE.replace('STATUS_ON', 'STATUS_NEW'), []],
  ['with a missing field is left out', DEVICE.replace('MacAddress', 'Mac'), []],
])('a devkit %s', (_, output, devices) => {
  const read = readRecords(strToStrList(output), PS4DeviceCodec, {
    default: flag('Default'),
    host: word('Host'),
    name: wordIfKnown('Name'),
    macAddress: word('MacAddress'),
    powerStatus: word('PowerStatus'),
    connectionInfo: wordIfKnown('ConnectionInfo'),
  })
  expect(read).toEqual(devices.map((device) => expect.objectContaining(device) as unknown))
})

test.each([
  ["Name: 'Pier desk'", 'Pier desk'],
  ['Name: Pier desk', ''],
  ["Name: '", ''],
  ['Other: 1', ''],
])('a name counts only in single quotes: %s', (line, name) => {
  const codec = record({ name: text, other: optional(text) })
  expect(readRecords([[line]], codec, { name: quotedName('Name') })).toEqual([{ name }])
})

const IMAGE = ['Title ID: CUSA1', 'Title Name (default): Comet: Two', 'Content ID: EP1']
const one = { version: ['Master Version:', 'Application Version(APP_VER):'], firstVersionCounts: true }
const other = { version: ['Content Version:'], firstVersionCounts: false }

test.each([
  [
    'the first version counts',
    one,
    [...IMAGE, 'Application Version(APP_VER): 1.2', 'Master Version: 1.0'],
    '1.2',
  ],
  ['the last version counts', other, [...IMAGE, 'Content Version: 1.2', 'Content Version: 1.0'], '1.0'],
  ['an empty version', other, [...IMAGE, 'Content Version:'], ''],
  ['an indented version does not count', other, [...IMAGE, ' Content Version: 1.2'], null],
  [
    'a title id that could be an option is rejected',
    other,
    [...IMAGE, 'Content Version: 1.2', 'Title ID: /all'],
    null,
  ],
])('reading a package: %s', (_, lines, output, version) => {
  const image = { titleId: 'CUSA1', titleName: 'Comet', contentId: 'EP1', version }
  expect(readImage(output.join('\r\n'), lines)).toEqual(version === null ? null : image)
})

test.each([
  [-1, 'Error: No Devkits were found', true],
  [4_294_967_295, 'no devkits', true],
  [4_294_967_295, 'no answer', false],
  [1, 'no devkits', false],
])('exit code %i with "%s" counts as an empty list: %s', (exitCode, stderr, isEmptyList) => {
  const run = { exitCode, stderr, stdout: 'Usage' }
  expect(checkListing(right(run))).toEqual(isEmptyList ? right({ ...run, stdout: '' }) : left(run))
})

test('a progress bar counts only after its scale', () => {
  const read = makeProgressReader()
  const told = [30, 21, 25, 26, 51].map((signs) => read(`0%${'='.repeat(signs)}`).progress)
  expect(told).toEqual([0, 0, expect.closeTo(49.02), 100, 200])
})
