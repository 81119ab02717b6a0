import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

import {
  getEngineIcon,
  getPlatformLabel,
  makeAvailableBuilds,
  makeChangeListMap,
  matchPCPlatform,
  PLATFORM,
  PlatformIcon,
  TargetMatcher,
  usePlatformHelper,
} from './platforms.ts'

test.each([
  ['windows-editor-ue5', 'Windows Editor'],
  ['my-Editor', 'Editor'],
  ['xbox_x', 'Xbox'],
  ['xboxone', 'xboxone'],
  ['PS5', 'PS5'],
  ['constructor', 'constructor'],
])('the platform %s is called %s', (platform, name) => {
  expect(usePlatformHelper().getPlatformName(platform)).toBe(name)
})

test('a label includes the architecture only for platforms with several', () => {
  expect([getPlatformLabel('android', 'arm64-v8a'), getPlatformLabel('windows', 'x64')]).toEqual([
    'android (arm64-v8a)',
    'windows',
  ])
})

test('every platform has an icon, unknown ones that of a generic app', () => {
  const draw = (platform: string) =>
    renderToStaticMarkup(<PlatformIcon platform={platform} className="row" />)
  expect(draw(PLATFORM.xboxX)).not.toBe(draw(PLATFORM.xsx))
  expect(draw('toaster')).toBe(draw(PLATFORM.unknown))
  expect(draw('an-editor')).toBe(draw(PLATFORM.editor))
  expect(draw('toaster')).toContain('row')
})

test.each([
  ['Unreal Engine', '5.3', true],
  ['unrealengine', '3.0', false],
  ['UNITY', '2022', true],
  ['godot', '4', false],
])('the engine %s %s has an icon: %s', (name, version, isKnown) => {
  expect(getEngineIcon(name, version) !== null).toBe(isKnown)
})

test.each([
  ['macos', 'arm64', 'darwin', 'arm64', true],
  ['macos', 'arm64', 'darwin', 'x64', false],
  ['windows', 'x32', 'win32', 'x32', false],
  ['windows-server', 'x64', 'win32', 'x64', true],
  ['linux', 'x64', 'win32', 'x64', false],
])('a %s build for %s runs on %s %s: %s', (platform, arch, hostPlatform, hostArch, isPlayable) => {
  const host = { platform: hostPlatform, arch: hostArch }
  expect(TargetMatcher.matchForPlay({ platform, arch }, host)).toBe(isPlayable)
})

test.each([
  ['ios', 'win32', false],
  ['ios', 'darwin', true],
  ['android', 'win32', true],
  ['android', 'darwin', false],
  ['ps5', 'linux', false],
])('%s builds can be deployed from %s: %s', (platform, host, isDeployable) => {
  expect(TargetMatcher.matchForDeploy({ platform, arch: 'x64' }, host)).toBe(isDeployable)
})

test('PC platforms are told apart from consoles and phones', () => {
  const platforms = ['windows-server', 'linux', 'macos', 'ios', 'xsx']
  expect(platforms.filter(matchPCPlatform)).toEqual(['windows-server', 'linux', 'macos'])
})

test('only installable builds are listed, Windows server builds under Windows', () => {
  const build = (id: string, platform: string, version = 'v1') => {
    return { id, platform_name: platform, game_version_id: version }
  }
  const builds = [
    build('a', 'windows'),
    build('b', 'windows-server'),
    build('c', 'windows', 'v2'),
    build('d', 'ps5'),
    build('e', 'toaster'),
  ]
  const uploaded = new Map([
    ['a', 'AVAILABLE'],
    ['c', 'AVAILABLE'],
    ['d', 'UPLOADING'],
    ['e', 'AVAILABLE'],
  ])
  const available = makeAvailableBuilds(
    builds,
    uploaded,
    new Map([
      ['b', 1],
      ['d', 0],
    ]),
  )
  expect([...available.keys()]).toEqual(['windows'])
  const versions = [...available.get('windows')!.values()]
  expect(versions.map(({ versionId, builds }) => [versionId, builds.map(({ id }) => id)])).toEqual([
    ['v1', ['a', 'b']],
    ['v2', ['c']],
  ])
})

test('changelists are found by version and cached for each list', () => {
  const at = '2027-01-04T09:00:00Z'
  const named = { author: 'ada', description: 'Faster loading', game_version_id: 'v1', id: 7 }
  const changelist = { ...named, created_at: at, deleted_at: null, time: at, updated_at: at }
  const versions = [{ id: 'v1', changelist }, { id: 'v2' }, { id: 'v3', changelist: { author: 'ada' } }]
  const changelists = makeChangeListMap(versions)
  expect([...changelists]).toEqual([['v1', changelist]])
  expect(makeChangeListMap(versions)).toBe(changelists)
})
