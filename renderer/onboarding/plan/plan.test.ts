import { afterEach, expect, test, vi } from 'vitest'

import { platformHelper } from '../../foundation/platforms/platforms.ts'
import { generateBuildNameConvention } from './build-names.ts'
import { generateChannelAndTrackInfo } from './channel-plan.ts'
import { generateGameSetupInfo, restoreSetupForm, setupGameDefaultValues } from './setup-form.ts'
import type { Configuration, SetupGameFormState } from './setup-form.ts'

afterEach(() => void vi.useRealTimers())

const choose = <Value extends string>(...values: Value[]) => values.map((value) => ({ value, label: value }))

function planOf(platforms: string[], configurations: Configuration[], form: Partial<SetupGameFormState>) {
  const answers = { ...setupGameDefaultValues, ...form }
  const plan = generateChannelAndTrackInfo(
    { ...answers, platformList: choose(...platforms), configurationSupport: choose(...configurations) },
    platformHelper.getPlatformName,
  )
  return plan.channelAndTrackInfo.map(
    ({ channelName, track }) => `${channelName}: ${track.map(({ trackName }) => trackName).join(', ')}`,
  )
}
const byConfiguration = { organiseChannelBy: 'BY_CONFIGURATION', organizeTrackBy: 'BY_PLATFORM' } as const

test.each<[string, string[], Configuration[], Partial<SetupGameFormState>, string[]]>([
  [
    'a channel for each platform',
    ['windows', 'ps5'],
    ['RELEASE', 'DEBUG'],
    {},
    ['Windows: RELEASE, DEBUG', 'PlayStation 5: RELEASE, DEBUG'],
  ],
  [
    'a channel for each configuration',
    ['windows', 'ps5'],
    ['DEBUG'],
    byConfiguration,
    ['DEBUG: Windows, PlayStation 5'],
  ],
  ['channels without tracks', ['windows'], [], {}, ['Windows: ']],
  [
    'no channels if both are organised by platform',
    ['windows'],
    ['DEBUG'],
    { organizeTrackBy: 'BY_PLATFORM' },
    [],
  ],
])('the answers give %s', (_, platforms, configurations, form, channels) => {
  expect(planOf(platforms, configurations, form)).toEqual(channels)
})

test("a build's name contains the chosen parts in the member's order", () => {
  vi.setSystemTime(new Date(2025, 2, 5))
  const nameOf = (
    ...buildNameConvention: Parameters<typeof generateBuildNameConvention>[0]['buildNameConvention']
  ) => generateBuildNameConvention({ buildNameConvention, platform: 'windows' })
  expect(nameOf('VERSION', 'PLATFORM', 'CONFIGURATION', 'DATE')).toBe('0.0.1-windows-debug-05.03.2025')
  expect(nameOf('DATE', 'VERSION')).toBe('05.03.2025-0.0.1')
})

test("saved answers are restored, with the parts of build names in the member's order", () => {
  const state: SetupGameFormState = {
    ...setupGameDefaultValues,
    ...byConfiguration,
    gameName: 'Comet',
    platformList: [{ value: 'ps5', label: 'PlayStation 5' }],
    buildNameFormat: choose('DATE', 'VERSION'),
    buildNamingConvention: ['DATE', 'VERSION'],
    configurationSupport: choose('RETAIL'),
  }
  const saved = generateGameSetupInfo({ status: 'CHANNEL', state })
  expect(saved).toMatchObject({ in_progress: true, state: 'CHANNEL' })
  expect(restoreSetupForm(saved)).toEqual(state)
})
