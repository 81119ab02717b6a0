import { test } from 'vitest'

import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { OnboardingGate } from './onboarding.ts'

const JOURNAL = 'GET /tenantmanager/tenants/*/onboarding-states'
const refusal = { errorCode: 20001, errorMessage: 'the journal is closed' }

test.each([
  [403, refusal, 'Unexpected Error20001 - the journal is closed'],
  [404, refusal, 'Inside'],
])('the hub opens once it knows the first steps: %i', async (status, body, expected) => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.faults.every(JOURNAL, { status, body })
  const page = await open(<p>Inside</p>, { as: ada, providers: [OnboardingGate] })
  await page.sees(expected)
})
