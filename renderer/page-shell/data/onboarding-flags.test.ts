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
  ['nothing known yet', { latest: undefined }, []],
  ['nothing recorded, in an older studio', { latest: null, version: '2025.2.9' }, []],
  ['nothing recorded, in a later release', { latest: null, version: '2025.10.0' }, ['isNeedShowWelcome']],
  ['a tour half taken', { latest: at('TOUR_MAIN_MENU') }, ['isNeedShowTour']],
  ['a tour taken', {}, ['isNeedShowSetupGameBanner']],
  ['a tour taken, and a game set up', { finishedSetups: [setup('COMPLETED')] }, []],
  [
    'a game set up, and another one half done',
    { finishedSetups: [setup('COMPLETED')], latestSetup: setup('CHANNEL') },
    ['isNeedShowSetupGameBanner'],
  ],
  [
    'a game set up, and an empty set-up after it',
    { finishedSetups: [setup('COMPLETED')], latestSetup: setup('GAME', '') },
    [],
  ],
  [
    'a wizard that the hub has left by ending',
    { latest: at('SETUP_GAME_CHANNEL') },
    ['isNeedShowSetupGameBanner'],
  ],
  ['a finished set-up', { latest: at('SETUP_GAME_FINISHED') }, []],
  ['a tour taken, and no list of set-ups', { finishedSetups: null }, []],
  ['a set-up begun', { latest: at('SETUP_GAME_START'), version: undefined }, ['isNeedSetupGameWizard']],
  ['a set-up put off', { latest: at('SETUP_GAME_START', true) }, []],
  [
    'a pause, by an old hand',
    { latest: at('SETUP_GAME_PAUSE'), journal: oldHand },
    ['isNeedShowSetupGameBanner'],
  ],
  [
    'a pause, by an old hand whose last game is complete',
    { latest: at('SETUP_GAME_PAUSE'), journal: oldHand, latestSetup: setup('COMPLETED') },
    [],
  ],
])('%s', (_, steps, expected) => {
  const flags = Object.entries(judgeFirstSteps({ ...usual, ...steps }))
  expect(flags.filter(([, isOn]) => isOn).map(([name]) => name)).toEqual(expected)
})
