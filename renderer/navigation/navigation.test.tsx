import type { ReactNode } from 'react'
import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { acceptInvitation, inviteToNamespace } from '../../studio/services/invitations.ts'
import { pinNamespace } from '../../studio/services/own-account.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { NIMBREL_ROLES } from '../foundation/roles/roles.ts'
import { AppStateSessionHelper, useAppState, WindowStateProvider } from '../foundation/state/state.ts'
import { gamePath, menus, openGame } from '../foundation/vocabulary/hub-routes.ts'
import { gameChoice } from '../page-shell/game-choice/game-choice.ts'
import { SignInGate } from '../page-shell/sign-in/sign-in-gate.tsx'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { navigation } from './navigation.ts'

const getRoles = async () => (await AppStateSessionHelper.safeGetSession())?.roles

test('a member who switches studios gets the game and the roles that they have there', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  world.game('Harbor Lights')
  tenantOf(world).featureFlags.kelvo_connect = true

  const organization = world.organization('Lantern Works', 'lanternworks')
  const ivo = world.member('Ivo Brandl', 'admin', organization)
  const tidewalker = world.game('Tidewalker', { organization })
  acceptInvitation(world, inviteToNamespace(world, ada, 'lanternworks', ivo))
  pinNamespace(world, ada, 'lanternworks')
  const other = world.organization('Closed', 'closed')
  acceptInvitation(world, inviteToNamespace(world, ada, 'closed', world.member('Eva', 'admin', other)))
  pinNamespace(world, ada, 'closed')
  studio.faults.every('GET */namespaces/closed/games', { status: 403 })

  const page = await open([navigation, gameChoice], { as: ada, at: menus.games })
  await page.press('Comet')
  await page.sees(`at ${generatePath(openGame, { gameId: comet.id })}`)
  await page.press('lanternworks')
  await page.sees(`at ${generatePath(openGame, { gameId: tidewalker.id })}`)
  expect(await getRoles()).toEqual([NIMBREL_ROLES.USER])
  await page.press(ada.namespace)
  await page.sees(`at ${generatePath(openGame, { gameId: comet.id })}`)
  expect(await getRoles()).toEqual([NIMBREL_ROLES.ADMIN])
})

test('a studio that a member joins in the web console appears when they return to the hub', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  world.game('Comet')
  tenantOf(world).featureFlags.kelvo_connect = true
  function join(name: string) {
    const organization = world.organization(name, name)
    world.game(`Game of ${name}`, { organization })
    acceptInvitation(world, inviteToNamespace(world, ada, name, world.member(name, 'admin', organization)))
    pinNamespace(world, ada, name)
  }

  join('lanternworks')
  const providers = [WindowStateProvider]
  const page = await open([navigation, gameChoice], { as: ada, at: menus.games, providers })
  await page.find('lanternworks')
  join('tideworks')
  window.dispatchEvent(new Event('focus'))
  await page.find('tideworks')
})

test('an administrator can open the web console from the rail without leaving their studio', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  world.game('Comet')
  tenantOf(world).featureFlags.kelvo_connect = true
  const { namespace } = world.organization('Lantern Works', 'lanternworks')
  inviteToNamespace(world, ada, namespace, world.member('Ivo Brandl', 'admin', { namespace }))

  const page = await open([navigation, gameChoice], { as: ada, at: menus.games })
  await page.press(ada.namespace)
  await page.press('User groups')
  await page.press('Join a namespace')
  expect(opened.mock.calls.map(([address]) => String(address))).toEqual(
    ['namespace/user-group', 'my-namespaces'].map(
      (path) => `${studio.baseUrl}/admin/${path}?currentRedirectUser=${ada.userId}`,
    ),
  )
  await page.sees(`at ${menus.games}`)
})

test.each([
  ['user', ['Hub']],
  ['developer', ['Hub', 'Health']],
  ['admin', ['Hub', 'Health', 'Account', 'Settings']],
] as const)(
  'the top menu of a single studio shows only the pages that the roles of the %s allow',
  async (role, menu) => {
    const opened = vi.spyOn(window, 'open').mockReturnValue(null)
    const { studio, open } = await startScreenTest()
    const member = studio.world.member('Ada Brandt', role)
    const { id: gameId } = studio.world.game('Comet')
    const page = await open([navigation, gameChoice], {
      as: member,
      at: generatePath(gamePath.channels, { gameId }),
    })
    await page.find('Hub')
    const entries = () => [...document.querySelectorAll('nav [aria-current]')]
    expect(entries().map(({ textContent }) => textContent)).toEqual(menu)
    if (role !== 'admin') return

    await page.press('Health')
    await page.sees(`at ${generatePath(gamePath.crash, { gameId })}`)
    await page.press('Account')
    expect(String(opened.mock.lastCall?.[0])).toContain('/admin/namespace/access-management?')
    expect(document.querySelector('nav [aria-current=true]')?.textContent).toBe('Health')
  },
)

test('a member without a studio waits until a studio has accepted them', async () => {
  vi.spyOn(window.location, 'reload').mockImplementation(() => {})
  const { studio, open } = await startScreenTest()
  const { world } = studio
  world.organization('Guests', 'guest')
  const petra = world.member('Petra Novak', 'guest', { namespace: 'guest' })
  tenantOf(world, 'guest').featureFlags.kelvo_connect = true
  const comet = world.game('Comet')

  const page = await open([navigation, gameChoice], { as: petra, providers: [WindowStateProvider] })
  await page.sees('Welcome to Kelvo Hub')
  acceptInvitation(world, inviteToNamespace(world, petra, world.namespace, petra))
  pinNamespace(world, petra, world.namespace)
  window.dispatchEvent(new Event('focus'))
  await page.sees(`at ${generatePath(openGame, { gameId: comet.id })}`)
})

test.each([
  ['developer', gamePath.channels, ['Hub', 'Health']],
  ['user', gamePath.channels, []],
  // Users have no entry for this page, but a link may open it.
  ['user', gamePath.crash, ['Hub']],
] as const)('from the rail of several studios a %s at %s can open %j', async (role, path, menu) => {
  const { studio, open } = await startScreenTest()
  tenantOf(studio.world).featureFlags.kelvo_connect = true
  const as = studio.world.member('Ada Brandt', role)
  const { id: gameId } = studio.world.game('Comet')
  const page = await open([navigation, gameChoice], { as, at: generatePath(path, { gameId }) })
  await page.find('Join a namespace')
  await page.find('Comet')
  const entries = () => [
    ...document.querySelectorAll('nav[aria-label=Studios] [aria-current]:not([aria-label])'),
  ]
  await vi.waitFor(() => expect(entries().map(({ textContent }) => textContent)).toEqual(menu))

  for (const name of menu.toReversed()) {
    await page.press(name)
    const target = name === 'Hub' ? gamePath.channels : gamePath.crash
    await page.sees(`at ${generatePath(target, { gameId })}`)
  }
})

function Known({ children }: { children: ReactNode }) {
  const { user } = useAppState().app
  return (
    <>
      <p>{`known: ${user?.displayName ?? 'nobody'}`}</p>
      {children}
    </>
  )
}

test("logging out clears the member's data before the next member signs in", async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.world.game('Comet')
  const page = await open([navigation, gameChoice], { as: ada, at: menus.games, gates: [Known, SignInGate] })
  await page.press('Ada Brandt')
  await page.press('Log out')
  await page.seesNot('Comet')
  await vi.waitFor(async () => expect(await AppStateSessionHelper.safeGetSession()).toBeNull())
  await page.sees('known: nobody')
})
