import { expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import {
  ProsperoCtrlApplicationListUnknownError,
  ProsperoCtrlPackageListUnknownError,
  ProsperoCtrlTargetListUnknownError,
  PS5FindPkgErrors,
} from '../../../shared/devkits/ps5/errors.ts'
import { describeConsoleCard } from './card-face.ts'
import type { ConsoleCardKnown } from './card-face.ts'
import type { ConsoleDevkit } from './devkits.ts'
import { findBuild } from './titles.ts'
import type { Titles } from './titles.ts'

const devkit: ConsoleDevkit = {
  address: '192.0.2.40',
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
const game = { titleId: 'PPSA00001', titleName: 'Comet', version: '01.00', contentId: 'EP-COMET' }
const process = { titleId: game.titleId, PID: '0x10' }

const ready: Titles = { installed: right([]), running: right([]) }
const installed: Titles = { ...ready, installed: right([game]) }
const running: Titles = { ...installed, running: right([process]) }

const listFailure = ProsperoCtrlTargetListUnknownError.make(null)
const packagesFailure = ProsperoCtrlPackageListUnknownError.make(null)
const noPackage = PS5FindPkgErrors.missing.make(null)

const list = (...devkits: Partial<ConsoleDevkit>[]) => ({
  list: devkits.map((changes) => ({ ...devkit, ...changes })),
  failure: undefined,
})
const going = { address: '192.0.2.41', isQueued: false }
const waiting = { address: '192.0.2.41', isQueued: true }

interface Case extends Partial<Omit<ConsoleCardKnown, 'there'>> {
  titles?: Titles
}

test.each<[string, Case, string[]]>([
  ['nothing is known yet', { devkits: { list: undefined, failure: undefined } }, ['waiting']],
  ['the first listing fails', { devkits: { list: undefined, failure: listFailure } }, ['devkit fails']],
  ['a later listing fails', { devkits: { ...list({}), failure: listFailure }, titles: ready }, ['deploy']],
  ['there is no devkit', { devkits: list() }, ['no devkit']],
  ['none of them is the default', { devkits: list({ isDefault: false }) }, ['not connected']],
  ['another member uses the default', { devkits: list({ connection: 'none' }) }, ['not connected']],
  ['the default is off', { devkits: list({ isAwake: false }) }, ['off']],
  ['the build has no package', { game: { failure: noPackage }, devkits: list() }, ['no package']],
  ['the package is being read', { game: {} }, ['waiting']],
  [
    'the package cannot be read again',
    { game: { data: game, failure: noPackage }, titles: ready },
    ['deploy'],
  ],
  ['the devkit has not reported its games yet', {}, ['waiting']],
  ['the build is not on the devkit', { titles: ready }, ['deploy']],
  [
    'another build of the game is there',
    { titles: { ...ready, installed: right([{ ...game, version: '02.00' }]) } },
    ['deploy'],
  ],
  ['the build is there', { titles: installed }, ['play']],
  [
    'the devkit does not answer',
    { titles: { ...ready, installed: left(packagesFailure) } },
    ['devkit fails'],
  ],
  [
    'only the running games are not known',
    { titles: { ...installed, running: left(ProsperoCtrlApplicationListUnknownError.make(null)) } },
    ['play'],
  ],
  ['the game runs', { titles: running }, ['running']],
  ['it is being stopped', { titles: running, isStopping: true }, ['waiting']],
  ['the build is on its way', { deploy: going }, ['deploying']],
  ['the build waits for others', { deploy: waiting, titles: ready }, ['deploying', 'deploy']],
  ['it runs here and goes elsewhere', { titles: running, deploy: going }, ['deploying', 'running']],
])('what the card shows if %s', (_, { titles, ...known }, acts) => {
  const described = describeConsoleCard({
    devkits: list({}),
    game: { data: game },
    there: findBuild(game, titles),
    deploy: null,
    isStopping: false,
    ...known,
  })
  expect(described.map(({ t }) => t)).toEqual(acts)
})
