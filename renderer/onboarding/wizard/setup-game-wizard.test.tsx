import { useState } from 'react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'

import { apiKeysOf } from '../../../studio/services/config.ts'
import { addGameSetup, gameSetupsOf } from '../../../studio/services/game-setups.ts'
import { addOnboardingStep, tenantOf } from '../../../studio/services/tenant-manager.ts'
import { platformRows } from '../../../studio/world/platforms.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { OnboardingGate } from '../onboarding.ts'
import { offerPlatforms } from '../plan/offered-platforms.ts'
import { generateGameSetupInfo, setupGameDefaultValues } from '../plan/setup-form.ts'
import type { SetupGameFormState, Step } from '../plan/setup-form.ts'

/** Another part of the page, which reads the first steps again while the wizard is open. */
function ReadAgain({ children }: { children: ReactNode }) {
  const { refetch } = useOnboardingInfo({ namespace: useMember().namespace })
  const [times, setTimes] = useState(0)
  return (
    <>
      <button type="button" onClick={() => void refetch().then(() => setTimes(times + 1))}>
        Read again
      </button>
      {`read ${times} times`}
      {children}
    </>
  )
}

/** Opens the wizard through an entry in the journal, with saved answers if there are some. */
async function openWizard(saved?: { status: Step | 'COMPLETED'; state: Partial<SetupGameFormState> }) {
  const { studio, hub, open } = await startScreenTest()
  const { world } = studio
  const { namespace } = world
  const as = world.member('Nora Quist', 'admin')
  if (saved) {
    const state = { ...setupGameDefaultValues, ...saved.state }
    addGameSetup(world, generateGameSetupInfo({ status: saved.status, state }))
  }
  const start = () => {
    addOnboardingStep(world, { user_id: as.userId, namespace, state_name: 'SETUP_GAME_START' })
    return open([], { as, providers: [ReadAgain, OnboardingGate] })
  }
  const steps = () =>
    tenantOf(world)
      .onboardingStates.map(({ state_name }) => state_name)
      .toReversed()
  return { page: await start(), start, studio, hub, world, steps, setups: () => gameSetupsOf(world) }
}

test('the wizard stays open when its own steps are read from the journal, until the member leaves it', async () => {
  const { page, steps } = await openWizard()
  await page.types('Game Name', 'Ferrow Isle')
  for (const name of ['Windows', 'Next']) await page.press(name)
  await vi.waitFor(() => expect(steps().at(-1)).toBe('SETUP_GAME_GAME'))
  await page.press('Read again')
  await page.sees('read 1 times')
  await page.sees('Build Naming Example')
  for (const name of ['Exit', 'Exit Without Saving']) await page.press(name)
  await page.seesNot('Build Naming Example')
})

/** Fills in all steps up to the summary. */
async function answerAll(page: Awaited<ReturnType<typeof openWizard>>['page']) {
  await page.types('Game Name', ' Ferrow Isle ')
  for (const name of ['PlayStation 5', 'Windows', 'Next', 'Version', 'Next', 'Debug', 'Next', 'Finish']) {
    await page.press(name)
  }
}

test('a member plans a game, creates it and gets to its first channel', async () => {
  const { page, world, steps } = await openWizard()
  await answerAll(page)
  await page.press('Configuration Preview')
  await page.sees('Weekly Playtest')
  await page.press('Close')
  await page.press('Finish Setup')
  await page.sees('A new game successfully added!')
  await page.sees(apiKeysOf(world)[0]!.key)
  expect(world.games[0]!.name).toBe('Ferrow Isle')
  const [ps5] = world.channels
  expect(ps5!.name).toBe('PlayStation 5')
  await page.press('Finish Setup')
  await page.sees(`at /games/${world.games[0]!.id}/channels/distribution/${ps5!.id}`)
  const left = ['GAME', 'BUILD', 'CHANNEL', 'INTEGRATION', 'CONFIGURATION_SUMMARY'].map(
    (name) => `SETUP_GAME_${name}`,
  )
  expect(steps().toSorted()).toEqual(['SETUP_GAME_START', 'SETUP_GAME_FINISHED', ...left].toSorted())
})

test('if a game cannot be created its answers stay, and a failed API key can be requested again', async () => {
  const { page, studio, world } = await openWizard()
  await answerAll(page)
  studio.faults.next('POST */channels', { status: 403, body: { errorCode: 1, errorMessage: 'no room' } })
  await page.press('Finish Setup')
  await page.sees('no room')
  await page.press('Cancel')
  await page.sees('Game Configuration Summary')
  await page.sees('Ferrow Isle')
  studio.faults.next('POST */apikeys', { status: 403 })
  await page.press('Finish Setup')
  await page.sees('Generate API key failed')
  await page.press('Regenerate API key')
  await page.sees('A new game successfully added!')
  expect(world.games.map(({ name }) => name)).toEqual(['Ferrow Isle'])
  expect(apiKeysOf(world)).toHaveLength(1)
})

test('saved answers are still there when the set-up is continued', async () => {
  const { page, start, steps, setups, studio } = await openWizard()
  await page.types('Game Name', 'Ferrow Isle')
  await page.press('Windows')
  await page.press('Next')
  await page.press('Date')
  await page.press('Exit')
  studio.faults.next('POST */game-setups', { status: 403 })
  await page.press('Save and Exit')
  await page.sees('Uknown error')
  await page.press('Save and Exit')
  await page.sees('at /games')
  expect(steps().at(-1)).toBe('SETUP_GAME_PAUSE')
  expect(setups()[0]).toMatchObject({ state: 'BUILD', in_progress: true })

  studio.faults.clear()
  await start()
  await page.sees('Tell us how would you like to name your builds')
  await page.sees('Ferrow Isle')
  await page.press('Exit')
  await page.press('Exit Without Saving')
  await page.sees('at /games')
})

test.each(['Save and Exit', 'Exit Without Saving'])(
  'members can leave the wizard with "%s" even if the journal refuses every entry',
  async (exit) => {
    const { page, studio } = await openWizard()
    studio.faults.every('POST */onboarding-states', { status: 403, body: '' })
    await page.types('Game Name', 'Ferrow Isle')
    await page.press('Exit')
    await page.press(exit)
    await page.sees('at /games')
    await page.sees('Something went wrong. Please try again.')
  },
)

test('members can leave the wizard while the journal does not answer', async () => {
  const { page, studio } = await openWizard()
  shortenPauses()
  const { promise: until, resolve: answer } = Promise.withResolvers<void>()
  studio.faults.every('POST */onboarding-states', { until })
  await page.press('Exit')
  await page.press('Exit Without Saving')
  await page.sees('at /games')
  answer()
})

/** Answers to all questions but the game's name. */
const answered: Partial<SetupGameFormState> = {
  platformList: [{ value: 'windows', label: 'Windows' }],
  buildNameFormat: [{ value: 'DATE', label: 'Date' }],
  buildNamingConvention: ['DATE'],
  configurationSupport: [{ value: 'DEBUG', label: 'Debug' }],
}

test('a saved set-up with a name that is too long leads back to the name', async () => {
  const { page } = await openWizard({
    status: 'INTEGRATION',
    state: { ...answered, gameName: 'Comet'.repeat(40) },
  })
  await page.press('Finish')
  await page.sees('200 / 50')
  await page.sees('at most 50 characters')
  const next = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Next')!
  expect(next.matches(':disabled, [aria-disabled=true]')).toBe(true)
  await page.types('Game Name', 'Comet')
  await page.press('Next')
  await page.sees('Build Naming Convention')
})

test('members are told if a full drive prevents the creation of their game', async () => {
  const disk = await prepareDiskTroubles()
  const { page, hub, studio } = await openWizard()
  await answerAll(page)
  disk.refuse({ folder: hub.userDataDir, changes: Infinity, code: 'ENOSPC' })
  await page.press('Finish Setup')
  await page.sees('Uknown error')
  await page.sees('Your drive is full.')
  const isCreation = ({ method, path }: { method: string; path: string }) =>
    method === 'POST' && path.endsWith('/games')
  expect(studio.requests.filter(isCreation)).toEqual([])
  disk.refuse({ folder: '', changes: 0, code: '' })
})

test('answers that a colleague has saved since are replaced only at the second attempt', async () => {
  const { page, world, setups } = await openWizard({
    status: 'INTEGRATION',
    state: { ...answered, gameName: 'Ferrow Isle' },
  })
  await page.press('Exit')
  const state = { ...setupGameDefaultValues, gameName: 'Comet' }
  addGameSetup(world, generateGameSetupInfo({ status: 'COMPLETED', state }))
  await page.press('Save and Exit')
  await page.sees('A colleague has changed the same meanwhile')
  expect(setups()[0]).toMatchObject({ state: 'COMPLETED' })
  for (const name of ['Cancel', 'Finish', 'Back', 'Exit', 'Save and Exit']) await page.press(name)
  await page.sees('at /games')
  expect(setups()[0]).toMatchObject({ state: 'INTEGRATION' })
})

test.each<[string, Parameters<typeof openWizard>[0], string]>([
  [
    'an unfinished set-up',
    { status: 'CHANNEL', state: { gameName: 'Comet' } },
    'Tell us about your channel preference',
  ],
  ['a finished set-up', { status: 'COMPLETED', state: { gameName: 'Comet' } }, 'Tell us about your game'],
  [
    'a set-up with parts of build names that this hub does not know',
    { status: 'BUILD', state: { buildNamingConvention: ['BRANCH' as 'DATE', 'VERSION'] } },
    'Build Naming Convention',
  ],
])('the wizard opens at the right step for %s', async (_, saved, title) => {
  const { page } = await openWizard(saved)
  await page.sees(title)
})

test('each platform is offered once, for x64 if possible, and editors never', () => {
  const offered = offerPlatforms(platformRows).map(({ value, platformId }) => {
    return `${value} ${platformRows.find(({ id }) => id === platformId)!.architecture}`
  })
  expect(offered).toEqual(expect.arrayContaining(['windows x64', 'macos x64', 'android x86_64', 'ios arm64']))
  expect(offered).toHaveLength(12)
})
