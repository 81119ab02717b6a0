import { expect, test, vi } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import type { Role } from '../../../studio/world/roles.ts'
import { help } from '../../help/help.ts'
import { gameChoice } from '../../page-shell/game-choice/game-choice.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { onboarding } from '../onboarding.ts'

const WELCOME = 'Let’s get started!'
const JOURNAL = 'POST /tenantmanager/tenants/*/onboarding-states'

async function openNewStudio({ role = 'admin' as Role, hasDemo = true } = {}) {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const as = world.member('Remy Castell', role)
  const tenant = tenantOf(world)
  tenant.status.version = '2025.3.0'
  tenant.newcomers.add(as.userId)
  world.game('Quarkfall', { isDefault: hasDemo })
  const start = () => open([onboarding, help, gameChoice], { as, at: '/games' })
  return {
    studio,
    start,
    page: await start(),
    journal: () => tenant.onboardingStates.map(({ state_name }) => state_name),
  }
}

test('without a demo game there is no tour, and the welcome can be left for good', async () => {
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

test('guests, who have nothing to be led around, are not welcomed', async () => {
  const { page, studio } = await openNewStudio({ role: 'guest' })
  const isRead = ({ path, status }: (typeof studio.requests)[number]) =>
    path.includes('/onboarding-states/latest') && status === 404
  await vi.waitFor(() => expect(studio.requests.some(isRead)).toBe(true))
  await page.press('Help')
  await page.sees('Help and Support')
  await page.seesNot(WELCOME)
})

test('a tour whose end the studio has not taken down ends all the same, and comes back at the next start', async () => {
  const { page, start, studio, journal } = await openNewStudio()
  shortenPauses()
  await page.press('Start Quick Tour')
  await page.sees('1 of ')
  while (!document.body.textContent.includes('Finish')) await page.press('Next')
  const isBack = studio.faults.every(JOURNAL, { status: 403 })
  await page.press('Finish')
  await page.seesNot('Finish')
  isBack()
  await page.press('Help')
  await page.sees('Help and Support')
  await page.seesNot('Next')
  expect(journal()).not.toContain('TOUR_FINISH')

  await start()
  await page.sees('1 of ')
})
