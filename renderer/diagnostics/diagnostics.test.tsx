import { expect, test, vi } from 'vitest'

import { supportOf } from '../../studio/services/diagnostics.ts'
import { acceptInvitation, inviteToNamespace } from '../../studio/services/invitations.ts'
import { AppStateSessionHelper } from '../foundation/state/state.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { DiagnosticManagementProvider } from './diagnostics.tsx'

test('the maker gets one record of each session, also of the next member', async () => {
  const { studio, open } = await startScreenTest()
  const [ada, luis] = [
    studio.world.member('Ada Brandt', 'admin'),
    studio.world.member('Luis Ferreira', 'user'),
  ]
  const providers = [DiagnosticManagementProvider]
  const owners = () => supportOf(studio.world).sessions.map(({ user_id, passive }) => passive && user_id)
  const expectOwners = (expected: string[]) => vi.waitFor(() => expect(owners()).toEqual(expected))

  const page = await open([], { as: ada, providers })
  await expectOwners([ada.userId])
  await open([], { as: luis, providers })
  await page.sees('at /games')
  await expectOwners([ada.userId, luis.userId])
  await AppStateSessionHelper.refreshSession()
  await expectOwners([ada.userId, luis.userId, luis.userId])

  const { world } = studio
  const organization = world.organization('Lantern Works', 'lanternworks')
  const ivo = world.member('Ivo Brandl', 'admin', organization)
  acceptInvitation(world, inviteToNamespace(world, luis, organization.namespace, ivo))
  const session = await AppStateSessionHelper.safeGetSession()
  await AppStateSessionHelper.setSession({ ...session!, namespace: organization.namespace })
  await expectOwners([ada.userId, luis.userId, luis.userId, luis.userId])
})
