import { expect, test, vi } from 'vitest'

import { shortenPauses, startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { OnboardingGate } from './onboarding.ts'

const JOURNAL = 'GET /tenantmanager/tenants/*/onboarding-states'
const refusal = { errorCode: 20001, errorMessage: 'the journal is closed' }

test.each([
  [403, refusal, 'Unexpected Error20001 - the journal is closed'],
  [403, '<html>Blocked by the proxy</html>', 'Unexpected ErrorLog out'],
  [404, refusal, 'Inside'],
])(
  'the hub opens without recorded first steps, but not if they cannot be read: %i',
  async (status, body, expected) => {
    const { studio, open } = await startScreenTest()
    const ada = studio.world.member('Ada Brandt', 'admin')
    studio.faults.every(JOURNAL, { status, body })
    const page = await open(<p>Inside</p>, { as: ada, providers: [OnboardingGate] })
    await page.sees(expected)
  },
)

test('the hub opens as soon as the first steps can be read again, even if the game set-ups cannot', async () => {
  const { studio, open } = await startScreenTest()
  shortenPauses()
  studio.faults.every('GET /profiling/namespaces/*/game-setups*', { status: 403 })
  const isBack = studio.faults.every(JOURNAL, { status: 403, body: refusal })
  const as = studio.world.member('Ada Brandt', 'admin')
  const page = await open(<p>Inside</p>, { as, providers: [OnboardingGate] })
  await page.sees('the journal is closed')
  await page.find('Retry')
  isBack()
  await page.sees('Inside')
  const isSetup = ({ path, status }: (typeof studio.requests)[number]) =>
    path.includes('/game-setups') && status === 403
  await vi.waitFor(() => expect(studio.requests.filter(isSetup)).toHaveLength(2))
  await page.sees('Inside')
})
