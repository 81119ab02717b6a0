import { expect, test } from 'vitest'

import type { GameSetup } from '../../../shared/api/game-setups/records.ts'
import type { OnboardingStateRecord } from '../../../shared/api/tenant-manager/records.ts'
import { judgeFirstSteps } from './onboarding-flags.ts'

const at = (state_name: string, is_skipped = false) =>
  ({ state_name, is_skipped }) as unknown as OnboardingStateRecord
const newcomer = { data: null, is_onboarding_user: true }
const oldHand = { data: null, is_onboarding_user: false }
const setup = (state: string, name = 'Comet') =>
  ({ state, setup: { game: { name, target_platforms: [] as string[] } } }) as unknown as GameSetup

const usual = {
  journal: newcomer,
  latest: at('TOUR_FINISH'),
  version: '2025.3.0',
  latestSetup: null,
  finishedSetups: [],
}

test.each<[string, Partial<Parameters<typeof judgeFirstSteps>[0]>, string[]]>([
  ['nothing recorded yet', { latest: null }, ['isNeedShowWelcome']],
  ['a journal that has not loaded yet', { latest: undefined }, []],
  ['nothing recorded, in an older studio', { latest: null, version: '2025.2.9' }, []],
  ['nothing recorded, in a later release', { latest: null, version: '2025.10.0' }, ['isNeedShowWelcome']],
  ['half of the tour', { latest: at('TOUR_MAIN_MENU') }, ['isNeedShowTour']],
  ['the whole tour', {}, ['isNeedShowSetupGameBanner']],
  ['the whole tour and the set-up of a game', { finishedSetups: [setup('COMPLETED')] }, []],
  [
    'the set-up of one game and half of another',
    { finishedSetups: [setup('COMPLETED')], latestSetup: setup('CHANNEL') },
    ['isNeedShowSetupGameBanner'],
  ],
  [
    'the set-up of a game and an empty set-up',
    { finishedSetups: [setup('COMPLETED')], latestSetup: setup('GAME', '') },
    [],
  ],
  [
    'a set-up during which the hub was closed',
    { latest: at('SETUP_GAME_CHANNEL') },
    ['isNeedShowSetupGameBanner'],
  ],
  ['a finished set-up', { latest: at('SETUP_GAME_FINISHED') }, []],
  ['the whole tour, when the list of set-ups could not be loaded', { finishedSetups: null }, []],
  [
    'the start of a set-up',
    { latest: at('SETUP_GAME_START'), version: undefined },
    ['isNeedSetupGameWizard'],
  ],
  ['a postponed set-up', { latest: at('SETUP_GAME_START', true) }, []],
  [
    'a paused set-up, for an experienced member',
    { latest: at('SETUP_GAME_PAUSE'), journal: oldHand },
    ['isNeedShowSetupGameBanner'],
  ],
  [
    'a paused set-up, for an experienced member whose last game is complete',
    { latest: at('SETUP_GAME_PAUSE'), journal: oldHand, latestSetup: setup('COMPLETED') },
    [],
  ],
])('first steps: %s', (_, steps, expected) => {
  const flags = Object.entries(judgeFirstSteps({ ...usual, ...steps }))
  expect(flags.filter(([, isOn]) => isOn).map(([name]) => name)).toEqual(expected)
})
