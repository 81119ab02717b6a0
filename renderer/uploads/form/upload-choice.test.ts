import { expect, test } from 'vitest'

import type { PlatformPair } from '../engine/platform-hints.ts'
import {
  choosePlatform,
  matchChannelWithPlatformHints,
  pairHintsToPlatforms,
} from '../engine/platform-hints.ts'
import {
  changeForm,
  findEmptyBuilds,
  isComplete,
  readChoice,
  resumeForm,
  startForm,
} from './upload-choice.ts'
import type { UploadForm } from './upload-choice.ts'

const platforms = [
  ['linux', 'x64'],
  ['android', 'arm64-v8a'],
  ['android', 'x86_64'],
  ['windows', 'x64'],
  ['windows-server', 'x64'],
].map(([name = '', architecture = ''], id) => ({ id, name, architecture, created_at: '', deleted_at: null }))

const hint = (platform: PlatformPair['hint']['platform'], ...filePaths: string[]) => ({ platform, filePaths })

test.each([
  [[hint('windows-server', 'a.exe'), hint('windows', 'a.exe')], 'windows'],
  [[hint('linux'), hint('windows-server', 'a.exe')], 'windows-server'],
  [[hint('linux'), hint('windows')], 'linux'],
  [[hint('ps5', 'a.pkg')], undefined],
])('the likeliest platform of a folder is preselected: %#', (hints, expected) => {
  expect(choosePlatform(pairHintsToPlatforms(hints, platforms))?.platform.name).toBe(expected)
})

test('a platform is listed once for each of its architectures, in the order of the folder', () => {
  const pairs = pairHintsToPlatforms([hint('windows', 'a.exe'), hint('android', 'a.apk')], platforms)
  expect(pairs.map(({ platform }) => platform.id)).toEqual([3, 1, 2])
  expect(matchChannelWithPlatformHints([hint('linux', 'a.sh')], { platform_id: 3 }, platforms)).toBeNull()
})

const windows: PlatformPair = { platform: platforms[3]!, hint: hint('windows', 'Comet.exe', 'Setup.exe') }
const build = { id: 'empty', game_version_id: 'v', platform_id: 3 }
const buildOption = { value: 'empty', label: 'empty', build }
const version = { value: 'v', label: '1.0', builds: [buildOption] }

test.each<[string, Partial<UploadForm>, object | null]>([
  ['new names', { versionName: ' 2.0', buildName: '' }, { versionString: ' 2.0', versionId: undefined }],
  ['no version yet', { usesVersion: true }, null],
  ['a known version', { usesVersion: true, version }, { versionId: 'v', existingBuild: undefined }],
  ['no build yet', { usesVersion: true, version, usesBuild: true }, null],
  [
    'a known build',
    { usesVersion: true, version, usesBuild: true, build: buildOption },
    { versionId: undefined, existingBuild: build },
  ],
  ['no key yet', { isEncrypted: true }, null],
  ['a key', { isEncrypted: true, encryptionKey: 'k3y' }, { encryptionKey: 'k3y' }],
  ['a key after encryption was turned off', { encryptionKey: 'k3y' }, { encryptionKey: undefined }],
  [
    'a version and build that were deselected',
    { usesVersion: true, version, usesBuild: true, build: buildOption, ...changeForm.usesVersion(false) },
    { versionId: undefined, existingBuild: undefined },
  ],
])('the form becomes an upload request: %s', (_, change, expected) => {
  const form = { ...startForm(windows, 'smartbuild'), ...change }
  expect(isComplete(form)).toBe(expected !== null)
  const choice = readChoice(form, { type: 'existing', data: { id: 't' } })
  if (expected) expect(choice).toMatchObject({ entryPointPath: 'Comet.exe', ...expected })
})

test('a restored form keeps its build only if the folder still has its platform', () => {
  const form = { ...startForm(windows, 'smartbuild'), usesVersion: true, version, usesBuild: true }
  const chosen = { ...form, build: buildOption }
  const linux = { platform: platforms[0]!, hint: hint('linux', 'Comet.sh') }
  expect(resumeForm(chosen, [linux, windows])).toEqual(chosen)
  expect(resumeForm(chosen, [linux])).toEqual({ ...chosen, pair: linux, build: null })
})

test('only builds are offered that have no files and that nobody is uploading', () => {
  const ids = ['free', 'there', 'smart there', 'coming', 'smart coming', 'failed']
  const builds = ids.map((id) => ({ id, build_name: '', game_version_id: 'v', platform_id: 3 }))
  const statuses = {
    buildInfoStatusMap: new Map([
      ['there', 'AVAILABLE'],
      ['coming', 'UPLOADING'],
      ['failed', 'UPLOAD_INCOMPLETE'],
    ]),
    smartBuildStatusMap: new Map([
      ['smart there', 1],
      ['smart coming', 3],
    ]),
  }
  const found = findEmptyBuilds({ builds: builds as never }, statuses)
  expect(found.map(({ label }) => label)).toEqual(['free', 'failed'])
  expect(findEmptyBuilds({ builds: builds as never }, null)).toEqual([])
})
