import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, mapLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { appxManifest } from '../../../studio/sample/package-files.ts'
import { findManifestInAppDir } from './appx-manifest.ts'
import { parseLine } from './install-line.ts'
import { findApp, isOlder } from './xbapp.ts'
import { parseList, parseOutcome, parseQuery } from './xbapp-output.ts'
import { parseConnection, parseDefaultConnection } from './xbconnect.ts'
import { parseDiagInfo } from './xbdiaginfo.ts'

/** Reduces a failure to its name. */
const toAnswer = (result: Result<ErrorRecord, unknown>) => mapLeft(result, ({ load }) => load.sign)

const lines = (...all: string[]) => all.join('\r\n')

const LIST = 'Registered Applications by Package Full Name:'
const DONE = 'The operation completed successfully.'
const app = (packageFullName: string, packageFamilyName: string, applicationId: string) => ({
  packageFullName,
  packageFamilyName,
  applicationId,
})

test.each([
  ['nothing', lines(LIST, DONE), right([])],
  [
    'a package with two apps',
    lines(LIST, '', 'Comet_1.0_x64__a', '  Comet_a!Game', '', '  Comet_a!Editor', DONE, 'Harbor_2', 'H!x'),
    right([app('Comet_1.0_x64__a', 'Comet_a', 'Game'), app('Comet_1.0_x64__a', 'Comet_a', 'Editor')]),
  ],
  ['lines that are no apps', lines(LIST, 'A_a!Early', 'Comet_1', 'A!b!c', '!x', 'x!', DONE), right([])],
  ['no list', 'Access denied.\nTry again.', left('lines 0: Access denied.')],
  ['half a list', lines(LIST, 'Comet_1', 'Comet_a!Game'), left('entries not closed with success message')],
])('the list of xbapp is read: %s', (_, output, expected) => expect(parseList(output)).toEqual(expected))

test.each([
  [lines('Package execution state: 1 (running)', DONE), true],
  [lines('  Package execution state: 0 (unknown)', 'Package execution state: 1 (running)'), false],
  [DONE, false],
])('%j is read as a running app: %s', (output, isRunning) => expect(parseQuery(output)).toBe(isRunning))

test.each([
  [lines('The application parameter is missing or invalid.', ` ${DONE}`), 'success'],
  ['The application parameter is missing or invalid.', 'param-invalid'],
  ['Access denied.', null],
])('%j is read as the outcome %s', (output, outcome) => expect(parseOutcome(output)).toBe(outcome))

const percentages = (percentageLaunch: number, percentagePackage: number) => ({
  t: 'install-percentage',
  percentageLaunch,
  percentagePackage,
})

test.each<[string, object | string | null]>([
  [' \t\r', null],
  ['Launch 12% Package 3%', percentages(12, 3)],
  ['12:30:05   Launch 12.5%  Package 3%', percentages(12.5, 3)],
  ['Launch 12 Package 3%', 'Launch 12 Package 3%'],
  // Only the word after "Launch" is read as the percentage.
  ['Launch Launch 12%', 'Launch Launch 12%'],
  ['Launch % Package 3%', 'Launch % Package 3%'],
  ['12:30:05 Registered for streaming: Comet', percentages(0, 0)],
  ['Streaming failed (0x80070002)', { t: 'streaming-failed' }],
  ['The operation completed successfully', { t: 'streaming-success' }],
  ['The package was not found. Please check the path or package name.', { t: 'package-not-found' }],
  ['Path does not point to a URI/ODD or local path to an application package.', { t: 'package-not-found' }],
  [
    'This app for a future console is not forward compatible with the current console.',
    { t: 'not-forward-compatible' },
  ],
  [
    'The package could not be installed because a higher version of this package is already installed.',
    { t: 'package-lower-version' },
  ],
  [` ${'x'.repeat(300)}`, 'x'.repeat(200)],
])('the install line %j is read as %j', (line, meaning) => {
  const read = parseLine(line)
  expect(isLeft(read) ? read.left.load.data : read.right).toEqual(meaning)
})

const connection = lines('HOST : a@10.0.0.1', '', 'SYSTEM: b:c', 'TITLE: t', 'HOST: later')
const info = { host: 'a@10.0.0.1', system: 'b', title: 't' }
const gone = lines('HOST: a', 'SYSTEM: b', 'TITLE: Unreachable.')

test.each([
  ['a devkit', connection, right(info), right(info)],
  [
    'a devkit that does not answer',
    gone,
    left('XBConnectQueryUnreachable'),
    right(expect.objectContaining({ kind: 'error' })),
  ],
  [
    'incomplete output',
    'HOST: a\nSYSTEM:',
    left('XBConnectQueryUnknownError'),
    left('XBConnectDefaultUnknownError'),
  ],
  [
    'a lost network',
    'Error: The specified network name is no longer available.',
    left('XBConnectQueryUnreachable'),
    left('XBConnectDefaultUnknownError'),
  ],
  [
    'no connection',
    'No connection could be made to the target console.',
    left('XBConnectQueryUnknownError'),
    right(expect.objectContaining({ kind: 'error' })),
  ],
])('the answer of xbconnect is read: %s', (_, output, asked, byDefault) => {
  expect(toAnswer(parseConnection(output))).toEqual(asked)
  expect(toAnswer(parseDefaultConnection(output))).toEqual(byDefault)
})

test.each([
  [lines('OSVersion: 10.0', 'FriendlyRecoveryEdition: June', 'ConsoleType: '), 'XBDiagInfoUnknownError'],
  [lines('OSVersion: 10.0'), 'XBDiagInfoUnknownError'],
  ['The specified network name is no longer available.', 'XBDiagInfoUnreachable'],
])('the output %j of xbDiagInfo is a failure', (output, sign) => {
  expect(toAnswer(parseDiagInfo(output))).toEqual(left(sign))
})

const manifest = (identityVersion: string) => ({
  identityName: 'Comet',
  identityVersion,
  applicationId: 'Game',
})

test('the app of a build is found by the whole name of its package family', () => {
  const [comet, second] = [app('Comet_1', 'Comet_a', 'Game'), app('Comet_1', 'Comet_a', 'Editor')]
  const other = app('Comets_1', 'Comets_a', 'Game')
  expect(findApp(manifest('1.0'), [other, comet])).toEqual(right(comet))
  expect(toAnswer(findApp(manifest('1.0'), [other]))).toEqual(left('XBAppQueryMissingManifestError'))
  expect(toAnswer(findApp(manifest('1.0'), [comet, second]))).toEqual(left('XBAppQueryAmbigousManifestError'))
})

test.each([
  ['1.2.9.0', 'Comet_1.2.10.0_x64', true],
  ['1.2.10.0', 'Comet_1.2.10.0_x64', false],
  ['1.2.11.0', 'Comet_1.2.10.0_x64', false],
  ['1.2.9.0', 'Comet_1.3.0_x64', false],
  ['1.2.9.0', 'Comet', false],
])('version %s is older than %s: %s', (version, installed, expected) => {
  expect(isOlder(manifest(version), installed)).toBe(expected)
})

let folder: string
beforeAll(async () => void (folder = await mkdtemp(path.join(tmpdir(), 'appx-'))))
afterAll(() => rm(folder, { recursive: true }))

test.each<[string, Record<string, string>, string | null]>([
  ['no manifest', { 'notes.txt': appxManifest('Notes', '1.0') }, null],
  ['another kind of file', { 'settings.xml': '<Settings />' }, null],
  ['a manifest without an app', { 'a.xml': '<Package><Identity Name="A" Version="1"/></Package>' }, null],
  [
    'a file of any name',
    { 'a.xml': '<Settings />', 'b.XML': `\uFEFF${appxManifest('Comet', '1.0')}` },
    'Comet',
  ],
  [
    'the likelier file comes first',
    { 'a.xml': appxManifest('A', '1'), 'manifest.xml': appxManifest('B', '1') },
    'B',
  ],
  [
    'a large file is skipped',
    { 'a.xml': `<Texts>${' '.repeat(2 ** 20)}`, 'b.xml': appxManifest('B', '1') },
    'B',
  ],
  ['a damaged file ends the search', { 'a.xml': '<Package>', 'b.xml': appxManifest('B', '1') }, 'failure'],
])('searching a build folder for its manifest: %s', async (name, files, expected) => {
  const build = path.join(folder, name)
  await mkdir(build)
  for (const [file, text] of Object.entries(files)) await writeFile(path.join(build, file), text)
  const found = await findManifestInAppDir(build)
  expect(isLeft(found) ? 'failure' : (found.right?.identityName ?? null)).toBe(expected)
})
