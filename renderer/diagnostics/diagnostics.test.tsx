import { expect, test, vi } from 'vitest'

import { supportOf } from '../../studio/services/diagnostics.ts'
import { acceptInvitation, inviteToNamespace } from '../../studio/services/invitations.ts'
import { AppStateSessionHelper } from '../foundation/state/state.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { DiagnosticManagementProvider } from './diagnostics.tsx'

test("each session gets one diagnostic record, and so does the next member's", async () => {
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

test("a record that arrives late doesn't take over the next member's notes", async () => {
  const { studio, clock, open } = await startScreenTest()
  const [ada, luis] = [studio.world.member('Ada Brandt'), studio.world.member('Luis Ferreira')]
  const providers = [DiagnosticManagementProvider]
  const sessionOf = ({ userId }: typeof ada) =>
    supportOf(studio.world).sessions.find(({ user_id }) => user_id === userId)
  studio.faults.next('POST *diagnostic*', { delayMs: 1000 })
  await open([], { as: ada, providers })
  await vi.waitFor(() => expect(studio.requests.some(({ path }) => path.includes('diagnostic'))).toBe(true))
  await open([], { as: luis, providers })
  await vi.waitFor(() => expect(sessionOf(luis)?.passive).toBeTruthy())
  await clock.advance(1000)
  await vi.waitFor(() => expect(sessionOf(ada)).toBeDefined())
  await AppStateSessionHelper.refreshSession()
  await vi.waitFor(() =>
    expect(supportOf(studio.world).sessions.at(-1)).toMatchObject({ user_id: luis.userId, passive: {} }),
  )
  expect(sessionOf(ada)?.passive).toBeUndefined()
})
