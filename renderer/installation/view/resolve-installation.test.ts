import { expect, test } from 'vitest'

import type {
  CardToken,
  InstalledBuild,
} from '../../installation-orchestration/installation-orchestration.ts'
import { offersOf } from '../offers.ts'
import { makeKnown } from '../samples/make-known.ts'
import type { CardInstallation } from '../card-builds.ts'
import { isWithdrawn, resolveInstallation } from './resolve-installation.ts'

const sample = makeKnown({ track: 'Desktop', state: 'ready', hasUpdate: true }).installation
const { binding, folder } = sample.current!

const token = {
  key: 'card',
  usage: sample.controlReference!.referenceUsage,
  control: { reference: sample.controlReference!, binding, smartBuildBinding: null, isGoing: false },
} as CardToken
const held = {
  state: 'ready',
  folder,
  toPlay: binding,
  before: null,
  isOnConsole: false,
  tree: { own: { isRunningMultiInstance: false } },
  smartState: { isRunningMultiInstance: false },
} as InstalledBuild

/** A card for which the backend has only returned the track. */
const resolve = (records: CardInstallation['records'], headId: string, isHere = true) =>
  resolveInstallation({
    ...sample,
    track: { ...sample.track!, builds: [{ build_id: headId, time: '', track_id: sample.track!.id }] },
    token: isHere ? token : { ...token, control: null },
    held: isHere ? held : null,
    record: null,
    destination: null,
    platform: null,
    defaultLaunchArguments: null,
    recordBefore: null,
    records,
  })!

test('a build whose record cannot be read can still be played and uninstalled', () => {
  const installation = resolve('unreachable', 'next-id')
  expect(installation).toMatchObject({
    target: 'windows::x64',
    current: { build: { id: binding.criteria.buildId } },
  })
  const offers = offersOf(installation, { host: { platform: 'win32', arch: 'x64' }, isOnConsole: false })
  expect([...offers]).toEqual(expect.arrayContaining(['execute', 'uninstall']))
})

test('a track keeps its card while its builds are loading', () =>
  expect(resolve('asked for', 'next-id', false)).toMatchObject({ current: null, target: null }))

test.each([
  [
    'that was deleted in the studio is withdrawn when its track delivers another one',
    'deleted',
    'next-id',
    true,
  ],
  ['that was deleted in the studio stays while it is the head', 'deleted', binding.criteria.buildId, false],
  ['stays while the studio cannot be reached', 'unreachable', 'next-id', false],
] as const)('an installed build %s', (_, records, headId, isGone) =>
  expect(isWithdrawn(resolve(records, headId))).toBe(isGone),
)

test.each([
  ['BUILD_READY', ['install']],
  ['BUILD_UPLOADING', []],
] as const)('a smart build with the status %s offers %j', (status_string, expected) => {
  const { installation } = makeKnown({ track: 'Desktop', isSmart: true })
  const { destination } = installation
  const smartBuildManifest = { ...destination!.smartBuildManifest!, status_string }
  const card = { ...installation, destination: { ...destination!, smartBuildManifest } }
  const host = { platform: 'win32', arch: 'x64' }
  expect([...offersOf(card, { host, isOnConsole: false })]).toEqual(expected)
})
