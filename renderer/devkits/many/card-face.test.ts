import { expect, test } from 'vitest'

import { ProsperoCtrlPackageListUnknownError } from '../../../shared/devkits/ps5/errors.ts'
import type { ConsoleDevkit } from '../playstation/devkits.ts'
import { describeManyCard } from './card-face.ts'
import type { ManyCardKnown } from './card-face.ts'
import { calculateTotalProgress } from './track-deploys.ts'

const failure = ProsperoCtrlPackageListUnknownError.make({ exitCode: 1, stdout: '', stderr: '' })
const devkit: ConsoleDevkit = {
  address: '10.0.4.21',
  name: '',
  sdkVersion: null,
  isDefault: true,
  power: 'on',
  isAwake: true,
  use: 'in use',
  connection: 'connected',
  holder: null,
  isSettingDefault: false,
  isRemoving: false,
}
const known: ManyCardKnown = {
  devkits: { list: [devkit], failure: undefined },
  devkit,
  game: { data: { titleId: '', titleName: '', version: '', contentId: '' } },
  there: { isInstalled: true, processId: null, failure: null },
  deploy: 'none',
  isStopping: false,
}
const runs = { isInstalled: true, processId: '0x1', failure: null }

test.each<[string, Partial<ManyCardKnown>, string[]]>([
  ['at rest', {}, ['deploy']],
  ['for a group, which has no single devkit', { devkit: undefined }, ['deploy']],
  [
    'whose devkit a colleague uses',
    { devkit: { ...devkit, connection: 'none', power: 'off', isAwake: false } },
    ['deploy'],
  ],
  ['whose devkit is off', { devkit: { ...devkit, power: 'off', isAwake: false } }, ['deploy', 'off']],
  ['whose devkit fails', { there: { ...known.there, failure } }, ['deploy', 'devkit fails']],
  ['without devkits', { devkits: { list: [], failure: undefined }, devkit: undefined }, ['no devkit']],
  ['whose devkits are not known yet', { devkits: { list: undefined, failure: undefined } }, ['waiting']],
  ['without a package', { game: { failure } }, ['no package']],
  ['that has just been sent', { deploy: 'begins' }, ['deploying']],
  ['that runs while it goes elsewhere', { deploy: 'runs', there: runs }, ['deploying', 'running']],
  [
    'that is stopped while it waits',
    { deploy: 'waits', there: runs, isStopping: true },
    ['waiting', 'queued'],
  ],
])('what the card shows for a build %s', (_, changes, acts) => {
  expect(describeManyCard({ ...known, ...changes }).map(({ t }) => t)).toEqual(acts)
})

test.each([
  [1, 4, 0.5, 0.125],
  [3, 4, 0.5, 0.625],
  [4, 4, 1, 1],
  [1, 0, 0.5, 0],
])('devkit %i of %i with a progress of %d gives a total of %d', (position, total, arrived, whole) => {
  expect(calculateTotalProgress(position, total, arrived)).toBe(whole)
})
