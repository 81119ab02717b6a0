import { expect, test, vi } from 'vitest'

import { addGameSetup, gameSetupsOf } from '../../../studio/services/game-setups.ts'
import { addOnboardingStep, tenantOf } from '../../../studio/services/tenant-manager.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { generateGameSetupInfo, setupGameDefaultValues } from '../plan/setup-form.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import { SetupBanner } from './setup-banner.tsx'
import { UnfinishedSetupQuestion } from './unfinished-setup-game-dialog.tsx'

/** A studio whose member has taken the tour, and so is invited. */
async function openBanner(saved?: { status: 'CHANNEL' | 'COMPLETED'; form: Partial<SetupGameFormState> }) {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const as = world.member('Nora Quist', 'admin')
  const tenant = tenantOf(world, world.namespace)
  tenant.status.version = '2025.3.0'
  tenant.newcomers.add(as.userId)
  addOnboardingStep(world, { user_id: as.userId, namespace: world.namespace, state_name: 'TOUR_FINISH' })
  if (saved) {
    const { status, form } = saved
    const state = { ...setupGameDefaultValues, ...form }
    addGameSetup(world, generateGameSetupInfo({ status, state }))
  }
  const page = await open(
    <>
      <SetupBanner namespace={world.namespace} />
      <UnfinishedSetupQuestion namespace={world.namespace} />
    </>,
    { as },
  )
  const states = () =>
    tenant.onboardingStates.map(({ state_name, is_skipped }) => state_name + (is_skipped ? ' skipped' : ''))
  return { page, studio, setups: () => gameSetupsOf(world), states }
}

test('a member without anything saved begins at once', async () => {
  const { page, states, setups } = await openBanner()
  await page.press('Set Up My Game')
  await page.seesNot('Ready to set up your game in Kelvo?')
  expect(states()).toEqual(['SETUP_GAME_START', 'TOUR_FINISH'])
  expect(setups()).toEqual([])
})

test.each([
  ['Continue Setup', ['CHANNEL']],
  ['Start New Setup', ['GAME', 'CHANNEL']],
])('what a colleague has left half done is asked about: %s', async (answer, saved) => {
  const { page, states, setups } = await openBanner({ status: 'CHANNEL', form: { gameName: 'Comet' } })
  await page.press('Set Up My Game')
  await page.sees('Unfinished Game Setup Detected')
  await page.press(answer)
  await page.seesNot('Unfinished Game Setup Detected')
  expect(states()[0]).toBe('SETUP_GAME_START')
  expect(setups().map(({ state }) => state)).toEqual(saved)
})

test('the question stays while the start of the set-up is refused', async () => {
  const { page, studio, states } = await openBanner({ status: 'CHANNEL', form: { gameName: 'Comet' } })
  await page.press('Set Up My Game')
  studio.faults.next('POST /tenantmanager/tenants/*/onboarding-states', { status: 403 })
  await page.press('Continue Setup')
  await vi.waitFor(() => expect(studio.requests.some(({ status }) => status === 403)).toBe(true))
  await page.press('Continue Setup')
  await page.seesNot('Unfinished Game Setup Detected')
  expect(states()[0]).toBe('SETUP_GAME_START')
})

test('a finished set-up says nothing of the next game', async () => {
  const { page, states, setups } = await openBanner({ status: 'COMPLETED', form: { gameName: 'Comet' } })
  await page.press('Set Up My Game')
  await page.seesNot('Ready to set up your game in Kelvo?')
  expect(states()[0]).toBe('SETUP_GAME_START')
  expect(setups().map(({ state, setup }) => [state, setup.game.name])).toEqual([
    ['GAME', ''],
    ['COMPLETED', 'Comet'],
  ])
})

test('an invitation that is put off goes, also after a first try that fails', async () => {
  const { page, studio, states } = await openBanner()
  await page.press('Close')
  studio.faults.next('POST /tenantmanager/tenants/*/onboarding-states', { status: 403 })
  await page.press('Got It')
  await vi.waitFor(() => expect(studio.requests.some(({ status }) => status === 403)).toBe(true))
  await page.press('Got It')
  await page.seesNot('Set Up Your Game Later?')
  await page.seesNot('Ready to set up your game in Kelvo?')
  expect(states()).toEqual(['SETUP_GAME_START skipped', 'TOUR_FINISH'])
})
