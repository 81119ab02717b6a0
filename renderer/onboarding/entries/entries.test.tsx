import { expect, test, vi } from 'vitest'

import { left } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { addGameSetup, gameSetupsOf } from '../../../studio/services/game-setups.ts'
import { addOnboardingStep, tenantOf } from '../../../studio/services/tenant-manager.ts'
import { AppStateSessionHelper, useMember } from '../../foundation/state/state.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { useNotifyOfFailure } from '../entry-failure.ts'
import { OnboardingGate } from '../onboarding.ts'
import { generateGameSetupInfo, setupGameDefaultValues } from '../plan/setup-form.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import { SetupBanner } from './setup-banner.tsx'
import { UnfinishedSetupQuestion } from './unfinished-setup-game-dialog.tsx'

/** Opens the banner for a member who has taken the tour and is therefore invited to set up a game. */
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
  const start = () =>
    open(
      <>
        <SetupBanner namespace={world.namespace} />
        <UnfinishedSetupQuestion namespace={world.namespace} />
      </>,
      { as, providers: [OnboardingGate] },
    )
  const states = () =>
    tenant.onboardingStates.map(({ state_name, is_skipped }) => state_name + (is_skipped ? ' skipped' : ''))
  return { page: await start(), start, studio, setups: () => gameSetupsOf(world), states }
}

test('without a saved set-up, the wizard opens at once', async () => {
  const { page, states, setups } = await openBanner()
  await page.press('Set Up My Game')
  await page.seesNot('Ready to set up your game in Kelvo?')
  expect(states()).toEqual(['SETUP_GAME_START', 'TOUR_FINISH'])
  expect(setups()).toEqual([])
})

const halfDone = { status: 'CHANNEL', form: { gameName: 'Comet' } } as const

test('a set-up that a colleague has left unfinished can be continued', async () => {
  const { page, states } = await openBanner(halfDone)
  await page.press('Set Up My Game')
  await page.sees('Unfinished Game Setup Detected')
  await page.press('Continue Setup')
  await page.sees('Tell us about your channel preference')
  await page.sees('Comet')
  expect(states()[0]).toBe('SETUP_GAME_START')
})

test('a new set-up starts empty, even after a restart, and keeps the answers of a colleague', async () => {
  const { page, start, states, setups } = await openBanner(halfDone)
  await page.press('Set Up My Game')
  await page.press('Start New Setup')
  await page.sees('Tell us about your game')
  await page.seesNot('Comet')
  await start()
  await page.sees('Tell us about your game')
  await page.press('Exit')
  await page.press('Exit Without Saving')
  await page.sees('Ready to set up your game in Kelvo?')
  expect(states()[0]).toBe('SETUP_GAME_PAUSE')
  expect(setups()).toMatchObject([{ state: 'CHANNEL', setup: { game: { name: 'Comet' } } }])

  await page.press('Set Up My Game')
  await page.press('Continue Setup')
  await page.sees('Tell us about your channel preference')
})

test('a set-up that a colleague finishes while the question is open is not continued', async () => {
  const { page, studio, states } = await openBanner(halfDone)
  await page.press('Set Up My Game')
  await page.sees('Unfinished Game Setup Detected')
  const state = { ...setupGameDefaultValues, gameName: 'Comet' }
  addGameSetup(studio.world, generateGameSetupInfo({ status: 'COMPLETED', state }))
  await page.press('Continue Setup')
  await page.sees('A colleague has finished this game setup meanwhile.')
  await page.seesNot('Unfinished Game Setup Detected')
  expect(states()).toEqual(['TOUR_FINISH'])
})

test('the wizard opens even if this hub cannot read the saved set-up', async () => {
  const { page, setups } = await openBanner(halfDone)
  Object.assign(setups()[0]!, { state: 'REVIEW' })
  await page.press('Set Up My Game')
  await page.types('Game Name', 'Tidewalker')
  await page.press('Exit')
  await page.press('Save and Exit')
  await page.sees('A colleague has changed the same meanwhile')
  await page.press('Save and Exit')
  await page.sees('Ready to set up your game in Kelvo?')
  expect(setups().map(({ setup }) => setup.game.name)).toEqual(['Tidewalker', 'Comet'])
})

test('the question stays open if the start of the set-up is refused', async () => {
  const { page, studio, states } = await openBanner({ status: 'CHANNEL', form: { gameName: 'Comet' } })
  await page.press('Set Up My Game')
  studio.faults.next('POST /tenantmanager/tenants/*/onboarding-states', { status: 403 })
  await page.press('Continue Setup')
  await vi.waitFor(() => expect(studio.requests.some(({ status }) => status === 403)).toBe(true))
  await page.press('Continue Setup')
  await page.seesNot('Unfinished Game Setup Detected')
  expect(states()[0]).toBe('SETUP_GAME_START')
})

test('the answers of a finished set-up are not used for the next game', async () => {
  const { page, setups } = await openBanner({ status: 'COMPLETED', form: { gameName: 'Comet' } })
  await page.press('Set Up My Game')
  await page.sees('Tell us about your game')
  await page.seesNot('Comet')
  expect(setups()).toHaveLength(1)
})

test('the invitation stays while the journal refuses to put it off, but its dialog closes', async () => {
  const { page, studio, states } = await openBanner()
  await page.press('Close')
  studio.faults.next('POST /tenantmanager/tenants/*/onboarding-states', { status: 403 })
  await page.press('Got It')
  await page.sees('the studio was told to fail')
  await page.seesNot('Set Up Your Game Later?')
  await page.press('Close')
  await page.press('Got It')
  await page.seesNot('Ready to set up your game in Kelvo?')
  expect(states()).toEqual(['SETUP_GAME_START skipped', 'TOUR_FINISH'])
})

test('members can put the invitation off while the journal does not answer', async () => {
  const { page, studio } = await openBanner()
  shortenPauses()
  const { promise: until, resolve: answer } = Promise.withResolvers<void>()
  studio.faults.every('POST */onboarding-states', { until })
  await page.press('Close')
  await page.press('Got It')
  await page.seesNot('Set Up Your Game Later?')
  answer()
  await page.seesNot('Ready to set up your game in Kelvo?')
})

test('a late refusal of the journal is not shown to the next member', async () => {
  const { studio, makeSession, open } = await startScreenTest()
  const [ada, luis] = [studio.world.member('Ada Brandt'), studio.world.member('Luis Ferreira')]
  const notifiers = new Map<string, ReturnType<typeof useNotifyOfFailure>>()
  const Reader = () => {
    const { displayName } = useMember().user
    notifiers.set(displayName, useNotifyOfFailure())
    return displayName
  }
  const page = await open(<Reader />, { as: ada })
  await page.sees('Ada Brandt')
  await AppStateSessionHelper.setSession(makeSession(luis))
  await page.sees('Luis Ferreira')
  for (const [name, tell] of notifiers)
    tell(left(FetchErrorWithResponse.make({ code: 403, url: '', detail: `refused to ${name}` })))
  await page.sees('refused to Luis Ferreira')
  expect(document.body.textContent).not.toContain('refused to Ada Brandt')
})
