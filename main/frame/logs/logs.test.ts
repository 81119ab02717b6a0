import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rm, utimes, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { manualClock } from '../../../test/clock.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import {
  assistantLogger,
  fileLoggerMain,
  FileLogger,
  makeTimeString,
  openScopedLog,
  playingLogger,
  redact,
  scopedLogSettled,
} from './logs.ts'
import { makeLineFile } from './line-file.ts'
import { findCutOff, removeOutdatedLogFiles } from './outdated.ts'
import { chooseLogFile } from './scope-file.ts'

const MOMENT = new Date(2025, 2, 7, 14, 5, 9, 47).getTime()

let folder: string
const read = (name: string) => readFile(path.join(folder, name), 'utf8')
beforeEach(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-logs-'))
})
afterEach(() => rm(folder, { recursive: true }))

test.each([
  ['[RENDERER] [ASSISTANT]', 'renderer.log'],
  ['[USER_TRACKER]', 'user-tracker.log'],
  ['[NETWORK_ERROR]', 'network-error.log'],
  ['[FETCH_LONG]', 'long-fetch.log'],
  ['[BLANK_CARD]', 'blank-card.log'],
  ['[AUTO_UPDATE_BUILD]_Track-7', 'auto_update_build_track-7.log'],
  ['[PLAYING_BUILD]_AbC-1', 'playing_build_abc-1.log'],
  ['[PLAYING_BUILD]_../../persist/setting', 'playing_build.log'],
  ['[PLAYING_BUILD]_a\\b', 'playing_build.log'],
  ['[ASSISTANT] tools', 'ai-assistant.log'],
  ['[MAIN] [main.application] / onFocus', 'main.log'],
  ['', 'main.log'],
])('an entry with the scope %s goes to %s', (scope, file) => {
  expect(chooseLogFile(scope)).toBe(file)
})

test('an entry of the main process is a line with time, level and scope', async () => {
  openScopedLog({ folder, clock: manualClock(MOMENT), showSignedUrls: false })
  fileLoggerMain({ scope: '[main.application] / onFocus', message: 'mainWindow on focus' })
  fileLoggerMain({ scope: 'save', type: 'error', message: { failure: new RangeError('full') } })
  const circular: Record<string, unknown> = {}
  circular['self'] = circular
  fileLoggerMain({ scope: 'save', message: circular })
  playingLogger({ message: 'fps 60' })
  assistantLogger({ scope: 'tools', message: 'ready' })
  await scopedLogSettled()

  const [first, second, third] = (await read('main.log')).split('\n')
  expect(first).toMatch(
    /^\[2025-03-07 14:05:09\.047 \([+-]\d\d:\d\d\)\] \[debug\] \[MAIN\] \[main.application\] \/ onFocus mainWindow on focus$/,
  )
  expect(second).toContain('[error] [MAIN] save {"failure":{"name":"RangeError","message":"full"')
  expect(third).toContain('[MAIN] save [object Object]')
  expect(await read('playing_build.log')).toContain('[PLAYING_BUILD] fps 60\n')
  expect(await read('ai-assistant.log')).toContain('[ASSISTANT] tools ready\n')
})

test.each([
  ['{"access_token":"abc.def","expires":3}', '{"access_token":"[Redacted]","expires":3}'],
  ['{"password":"a\\"b","x":1}', '{"password":"[Redacted]","x":1}'],
  [
    String.raw`"{\"refresh_token\":\"abc\",\"x\":1}"`,
    String.raw`"{\"refresh_token\":\"[Redacted]\",\"x\":1}"`,
  ],
  ["{ Authorization: 'Bearer abc' }", "{ Authorization: '[Redacted]' }"],
  ['sent Bearer abc.def-1 to it', 'sent Bearer [Redacted] to it'],
  ['token eyJhbGciOi.eyJzdWIi.c2ln!', 'token [Redacted]!'],
  ['GET https://cdn.x/f?Policy=1&Signature=abc failed', 'GET https://cdn.x/f?[Redacted] failed'],
  ['kelvo-hub://login?state=1&code=abc', 'kelvo-hub://login?[Redacted]'],
  ['GET https://api.x/games?offset=20&limit=10', 'GET https://api.x/games?offset=20&limit=10'],
  ['the password is wrong', 'the password is wrong'],
  [
    "{ newPassword: 'a b', encryptionKey: \"c'd\" }",
    '{ newPassword: \'[Redacted]\', encryptionKey: "[Redacted]" }',
  ],
  ['{"headers":{"x-api-key":"abc"},"count":3}', '{"headers":{"x-api-key":"[Redacted]"},"count":3}'],
  ['{"key":"Authorization","value":"abc"}', '{"key":"Authorization","value":"[Redacted]"}'],
  ["Map(1) { 'secret' => 'abc' }", "Map(1) { 'secret' => '[Redacted]' }"],
  ['Set-Cookie: sid=abc; Path=/', 'Set-Cookie: [Redacted]'],
  ['API_TOKEN=abc node tool --password abc -v', 'API_TOKEN=[Redacted] node tool --password [Redacted] -v'],
  ['run --encryption-key -abc --x', 'run --encryption-key [Redacted] --x'],
  [
    `run --encryption-key "it's me" --auth-token 'a b' -v`,
    `run --encryption-key "[Redacted]" --auth-token '[Redacted]' -v`,
  ],
  ['["--access-token","abc","--x"]', '["--access-token","[Redacted]","--x"]'],
  [String.raw`"[\"--token\", \"abc\"]"`, String.raw`"[\"--token\", \"[Redacted]\"]"`],
  ['[--token, abc, --secret, --x]', '[--token, [Redacted] --secret, --x]'],
  ['cut off: {"token":"abc', 'cut off: {"token":"[Redacted]'],
  ['sent Basic aHViOnNlY3JldA== for Basic settings', 'sent Basic [Redacted] for Basic settings'],
  [
    'Invalid value supplied to : Session/access_token: string',
    'Invalid value supplied to : Session/access_token: string',
  ],
  ['git clone https://ada:abc@git.x/y', 'git clone https://[Redacted]@git.x/y'],
  ['Failed to parse URL from cdn.x/f?X-Amz-Signature=abc', 'Failed to parse URL from cdn.x/f?[Redacted]'],
  ['to=https%3A%2F%2Fcdn.x%2Ff%3FSignature%3Dabc', 'to=https%3A%2F%2Fcdn.x%2Ff%3F[Redacted]'],
  ['<SignatureProvided>abc</SignatureProvided>', '<SignatureProvided>[Redacted]</SignatureProvided>'],
])('%s is logged as %s', (text, logged) => {
  expect(redact(text)).toBe(logged)
})

test('signed addresses can be kept readable for looking into downloads, but no other secret', () => {
  const text = 'GET https://cdn.x/f?Policy=1&token=2&Signature=3'
  expect(redact(`${text} token=4`, { showSignedUrls: true })).toBe(`${text} token=[Redacted]`)
})

test.each([
  'eyJ-',
  'a-',
  '?',
  'token',
  'token:',
  'token: "',
  '\\',
  'Basic ',
  '://a',
  '--token ',
  `--token "a'`,
  '"--token","',
  '<tokentoken',
])('a long text full of %j, which may begin a secret, does not block the hub', (beginning) => {
  expect(redact(beginning.repeat(1_000_000 / beginning.length)).length).toBeGreaterThan(0)
})

test('a file logger replaces an older file and copies the console until it is closed', async () => {
  const clock = manualClock(MOMENT)
  await writeFile(path.join(folder, 'main_1.txt'), 'old')
  const made = await FileLogger.make({ dir: folder, fileName: 'main_1', clock })
  if (made._tag === 'Left') throw new Error('not made')
  const { log } = console
  const shown: unknown[] = []
  console.log = (...values: unknown[]) => void shown.push(...values)
  const quiet = console.log
  FileLogger.bindToGlobalConsole(made.right, clock)
  console.log('installed', { files: 3 })
  await made.right.close()
  console.log('unseen')
  expect(console.log).toBe(quiet)
  console.log = log
  expect(shown).toEqual(['installed', { files: 3 }, 'unseen'])
  expect(await read('main_1.txt')).toBe('[2025_03_07_14_05_09_0470] installed { files: 3 }\n')
})

test.each([
  ['a name that leads out of the folder', () => ({ dir: folder, fileName: '../main' })],
  ['a folder that is a file', () => ({ dir: path.join(folder, 'file', 'inner') })],
])('a file logger returns an error for %s', async (_what, options) => {
  await writeFile(path.join(folder, 'file'), '')
  expect(await FileLogger.make(options())).toMatchObject({ left: { load: { sign: 'FileLoggerInitError' } } })
})

test('a log that has grown too long continues in a new file', async () => {
  const file = makeLineFile(path.join(folder, 'main.log'), { maxBytes: 10 })
  for (const line of ['first line', 'second', 'third']) {
    file.write(line)
    await file.settled()
  }
  expect(await read('main.old.log')).toBe('first line\n')
  expect(await read('main.log')).toBe('second\nthird\n')
})

test('the purge removes outdated files, all ".old" files and empty folders', async () => {
  const now = MOMENT
  const dayBeforeCutOff = new Date(findCutOff(now) - 1000)
  await mkdir(path.join(folder, 'empty'))
  await mkdir(path.join(folder, 'sub'))
  for (const name of ['x.old.log', 'outdated.log', 'sub/outdated.log', 'kept.log']) {
    await writeFile(path.join(folder, name), '')
    const time = name.includes('outdated') ? dayBeforeCutOff : new Date(findCutOff(now))
    await utimes(path.join(folder, name), time, time)
  }
  await removeOutdatedLogFiles(folder, now)
  expect((await readdir(folder, { recursive: true })).toSorted()).toEqual(['kept.log', 'sub'])
  await removeOutdatedLogFiles(folder, now)
  expect(await readdir(folder)).toEqual(['kept.log'])
})

test('each start removes the ".old" files', async () => {
  const hub = await startTestHub()
  const rolledOver = path.join(hub.hub.userDataDir, 'log', 'main.old.log')
  await writeFile(rolledOver, '')
  await hub.restart()
  await expect.poll(() => existsSync(rolledOver)).toBe(false)
  await hub.stop()
})

test('a running hub keeps the ".old" files of today', async () => {
  const hoursAgo = (hours: number) => new Date(MOMENT - hours * 3_600_000)
  for (const [name, hours] of Object.entries({ 'a.old.txt': 1, 'b.old.txt': 30, 'c.txt': 30 })) {
    await writeFile(path.join(folder, name), '')
    await utimes(path.join(folder, name), hoursAgo(hours), hoursAgo(hours))
  }
  await removeOutdatedLogFiles(folder, MOMENT, hoursAgo(24).getTime())
  expect(await readdir(folder)).toEqual(['a.old.txt', 'c.txt'])
})

test('the cut-off rolls over into the next month if its month lacks the day', () => {
  expect(makeTimeString(findCutOff(new Date(2027, 3, 30, 12).getTime()))).toBe('2027_03_02_00_00_00_0000')
  expect(makeTimeString(findCutOff(new Date(2028, 3, 30, 12).getTime()))).toBe('2028_03_01_00_00_00_0000')
})
