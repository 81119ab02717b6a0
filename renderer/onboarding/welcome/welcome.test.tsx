import { expect, test, vi } from 'vitest'

import { addOnboardingStep, tenantOf } from '../../../studio/services/tenant-manager.ts'
import type { Role } from '../../../studio/world/roles.ts'
import { help } from '../../help/help.ts'
import { gameChoice } from '../../page-shell/game-choice/game-choice.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { onboarding } from '../onboarding.ts'

const WELCOME = 'Let’s get started!'
const JOURNAL = 'POST /tenantmanager/tenants/*/onboarding-states'

async function openNewStudio({
  role = 'admin' as Role,
  hasDemo = true,
  platform = 'linux' as 'linux' | 'darwin',
} = {}) {
  const { studio, clock, open } = await startScreenTest({ platform })
  const { world } = studio
  const as = world.member('Remy Castell', role)
  const tenant = tenantOf(world)
  tenant.status.version = '2025.3.0'
  tenant.newcomers.add(as.userId)
  world.game('Quarkfall', { isDefault: hasDemo })
  const start = () => open([onboarding, help, gameChoice], { as, at: '/games' })
  return {
    studio,
    as,
    clock,
    start,
    page: await start(),
    journal: () => tenant.onboardingStates.map(({ state_name }) => state_name),
  }
}

test('without a demo game there is no tour, and the welcome can be closed for good', async () => {
  const { page, start, studio, journal } = await openNewStudio({ hasDemo: false })
  await page.press('Start Quick Tour')
  await page.sees('Quarkfall game not found')
  expect(journal()).toEqual([])

  studio.faults.next(JOURNAL, { status: 403 })
  await page.press('Close')
  await page.seesNot(WELCOME)
  await start()
  await page.press('Start Quick Tour')
  await page.press('Close')
  await page.sees('Ready to set up your game in Kelvo?')
  expect(journal()).toEqual(['TOUR_FINISH'])
})

test.each([
  ['linux', '1 of 9'],
  ['darwin', '1 of 8'],
] as const)('the tour on %s has only steps for pages that exist there', async (platform, count) => {
  const { page } = await openNewStudio({ platform })
  await page.press('Start Quick Tour')
  await page.sees(count)
})

test('guests see no welcome, because the tour has no steps for them', async () => {
  const { page, studio } = await openNewStudio({ role: 'guest' })
  const isRead = ({ path, status }: (typeof studio.requests)[number]) =>
    path.includes('/onboarding-states/latest') && status === 404
  await vi.waitFor(() => expect(studio.requests.some(isRead)).toBe(true))
  await page.press('Help')
  await page.sees('Help and Support')
  await page.seesNot(WELCOME)
})

test('a tour ends even if the studio cannot record its end, and then comes back at the next start', async () => {
  const { page, start, studio, clock, journal } = await openNewStudio()
  shortenPauses()
  await page.press('Start Quick Tour')
  await page.sees('1 of ')
  // The studio is slow to record a step, and later steps must not overtake it.
  studio.faults.next(JOURNAL, { delayMs: 1000 })
  let steps = 1
  for (; !document.body.textContent.includes('Finish'); steps++) await page.press('Next')
  const isWaiting = ({ method, status }: (typeof studio.requests)[number]) => method === 'POST' && !status
  await vi.waitFor(() => expect(studio.requests.some(isWaiting)).toBe(true))
  await clock.advance(1000)
  await vi.waitFor(() => expect(journal()).toHaveLength(steps))
  expect(journal().slice(-2)).toEqual(['TOUR_STUDIO_SIDEBAR', 'TOUR_START'])

  const { promise: until, resolve: answer } = Promise.withResolvers<void>()
  const isBack = studio.faults.every(JOURNAL, { status: 403, until })
  await page.press('Finish')
  await page.seesNot('Revisit The Tour')
  answer()
  await vi.waitFor(() => expect(studio.requests.some(({ status }) => status === 403)).toBe(true))
  isBack()
  expect(journal()).not.toContain('TOUR_FINISH')

  // Each tour first reads the member's channels, so this shows whether one has started by itself.
  const countTours = () => studio.requests.filter(({ path }) => path.includes('/channels/me')).length
  expect(countTours()).toBe(1)
  await page.press('Help')
  await page.press('Take the tour')
  await page.sees('1 of ')
  expect(countTours()).toBe(2)

  await start()
  await page.sees('1 of ')
})

test('a tour that the member finishes on another machine does not come back', async () => {
  const { page, start, studio, as, journal } = await openNewStudio()
  await page.press('Start Quick Tour')
  await page.sees('1 of ')
  const { namespace } = studio.world
  addOnboardingStep(studio.world, { user_id: as.userId, namespace, state_name: 'TOUR_FINISH' })
  while (!document.body.textContent.includes('Finish')) await page.press('Next')
  await page.press('Finish')
  await page.seesNot('Revisit The Tour')
  expect(journal()).toEqual(['TOUR_FINISH', 'TOUR_START'])
  await start()
  await page.sees('Ready to set up your game in Kelvo?')
  await page.seesNot('1 of ')
})
