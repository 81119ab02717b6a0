import { expect, test, vi } from 'vitest'

import { unsafeConsumeAppVars } from '../bridge/app-vars.ts'
import { hurriedClock } from '../../../test/clock.ts'
import type { TestHubOptions } from '../../../test/harness/hub.ts'
import { NIMBREL_ROLES } from '../roles/roles.ts'
import { startMainProcess } from '../testing/main-process.ts'
import {
  AppStateContainer,
  AppStateContext,
  AppStateSessionHelper,
  AppStateUserHelper,
  changeAppSetting,
  getAppSetting,
  ownWindow,
  UIStateHelper,
  useAppState,
} from './state.ts'

const CURRENT_USER = '/iam/v3/admin/users/me'
const { ADMIN, USER } = NIMBREL_ROLES

async function openPage(options?: TestHubOptions) {
  const main = await startMainProcess(options)
  const clientCredentials = {
    namespace: null,
    clientId: null,
    redirectUri: new URL('kelvo-hub://'),
    loginUrl: new URL(main.studio.baseUrl),
  }
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials })
  await AppStateSessionHelper.bindtoMain(container)
  AppStateUserHelper.bindUser(container, unsafeConsumeAppVars())

  const shown = new Set<string>()
  function Page() {
    const { session, user } = useAppState().app
    shown.add(`${session?.user_id} ${user?.userId}`)
    return null
  }
  main.draw(
    <AppStateContext value={container}>
      <Page />
    </AppStateContext>,
  )
  const fetchCount = () => main.studio.requests.filter(({ path }) => path === CURRENT_USER).length
  return { ...main, container, shown, fetchCount, app: () => container.state.app }
}

test("a member who signs in while the previous member's record is loading sees none of it", async () => {
  const { studio, clock, makeSession, app, shown, fetchCount } = await openPage()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const bob = studio.world.member('Bob Castell', 'user')

  studio.faults.next(`GET ${CURRENT_USER}`, { delayMs: 1000 })
  await AppStateSessionHelper.setSession(makeSession(ada))
  await vi.waitFor(() => expect(fetchCount()).toBe(1))
  localStorage.setItem('setup-wizard-state', 'of Ada')
  await AppStateSessionHelper.setSession(makeSession(bob))
  await vi.waitFor(() => expect(app().session?.user_id).toBe(bob.userId))
  expect(localStorage.getItem('setup-wizard-state')).toBeNull()
  await clock.advance(1000)

  await vi.waitFor(() => expect(app().user?.userId).toBe(bob.userId))
  expect([app().user?.roles, app().homeUserRoles]).toEqual([[USER], [USER]])
  expect(shown).not.toContain(`${bob.userId} ${ada.userId}`)
})

test('the next member never sees the record of the previous one', async () => {
  const { studio, makeSession, app, shown } = await openPage()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const bob = studio.world.member('Bob Castell', 'user')
  localStorage.setItem('last-active-time', '1')

  await AppStateSessionHelper.setSession(makeSession(ada))
  await vi.waitFor(() => expect(app().user?.userId).toBe(ada.userId))
  AppStateSessionHelper.clearSession()
  expect(localStorage.getItem('last-active-time')).toBeNull()
  await vi.waitFor(() => expect(app().session).toBeNull())
  expect(app().user?.userId).toBe(ada.userId)

  studio.faults.next(`GET ${CURRENT_USER}`, { status: 403 })
  await AppStateSessionHelper.setSession(makeSession(bob))
  await vi.waitFor(() => expect(app().session?.user_id).toBe(bob.userId))
  await vi.waitFor(() => expect([app().user, app().homeUserRoles]).toEqual([null, null]))
  expect(shown).not.toContain(`${bob.userId} ${ada.userId}`)
})

test('changing the namespace updates the roles without a request', async () => {
  const { studio, makeSession, app, fetchCount } = await openPage()
  const session = makeSession(studio.world.member('Ada Brandt', 'admin'))
  await AppStateSessionHelper.setSession(session)
  await vi.waitFor(() => expect(app().user?.roles).toEqual([ADMIN]))

  await AppStateSessionHelper.setSession({ ...session, namespace: 'partner', roles: [USER] })
  await vi.waitFor(() => expect(app().user?.roles).toEqual([USER]))
  expect([app().homeUserRoles, fetchCount()]).toEqual([[ADMIN], 1])
})

test('a member who signs in to another namespace is a plain user there', async () => {
  const { studio, makeSession, app } = await openPage()
  const session = makeSession(studio.world.member('Ada Brandt', 'admin'))
  await AppStateSessionHelper.setSession({ ...session, namespace: 'partner' })
  await vi.waitFor(() => expect([app().user?.roles, app().homeUserRoles]).toEqual([[USER], [ADMIN]]))
})

test('a failed fetch is retried at the next change, but not for a member who does not exist', async () => {
  const { studio, makeSession, container, app, fetchCount } = await openPage()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const refusal = { errorCode: 20008, errorMessage: 'user not found' }

  studio.faults.next(`GET ${CURRENT_USER}`, { status: 403 })
  await AppStateSessionHelper.setSession(makeSession(ada))
  await vi.waitFor(() => expect(studio.requests.at(-1)).toMatchObject({ path: CURRENT_USER, status: 403 }))
  studio.faults.next(`GET ${CURRENT_USER}`, { status: 404, body: refusal })
  await vi.waitFor(async () => {
    await UIStateHelper.setFrameState(container, {})
    expect(app().userNotFound).toBe(true)
  })
  await AppStateSessionHelper.setSession(makeSession(studio.world.member('Bob Castell')))
  await UIStateHelper.setFrameState(container, {})
  expect([app().user, fetchCount()]).toEqual([null, 2])
})

test('a request that fails while the token is renewed is retried without an error message', async () => {
  const { studio, makeSession, container, app, fetchCount } = await openPage()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const told = new Set<unknown>()
  container.subscribe(() => void told.add(app().userFailure))
  const [refusal, renewal] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
  studio.faults.next(`GET ${CURRENT_USER}`, { status: 403, until: refusal.promise })
  studio.faults.next('POST /iam/v3/oauth/token', { until: renewal.promise })

  await AppStateSessionHelper.setSession(makeSession(ada))
  await vi.waitFor(() => expect(fetchCount()).toBe(1))
  const renewed = AppStateSessionHelper.refreshSession()
  refusal.resolve()
  await vi.waitFor(() => expect(studio.requests[0]!.status).toBe(403))
  renewal.resolve()
  await renewed
  await vi.waitFor(() => expect(app().user?.userId).toBe(ada.userId))
  expect([...told]).toEqual([null])
})

test('an outage of the sign-in service is reported once the token has expired, and disappears when it is over', async () => {
  // This clock is far in the future, so today's tokens have expired.
  const { studio, makeSession, app } = await openPage({ clock: hurriedClock(100) })
  const ada = studio.world.member('Ada Brandt', 'admin')
  const endOutage = studio.faults.every('POST /iam/v3/oauth/token', { status: 503 })
  const acceptToken = studio.faults.every(`GET ${CURRENT_USER}`, { status: 401 })
  await AppStateSessionHelper.setSession(makeSession(ada))
  await vi.waitFor(() => expect(app().userFailure).toMatchObject({ load: { data: { code: 401 } } }))
  acceptToken()
  endOutage()
  await vi.waitFor(() => expect(app().user?.userId).toBe(ada.userId))
})

test('settings that several places change at the same time are all kept after a restart', async () => {
  const { restart } = await openPage()
  await Promise.all([
    changeAppSetting({ preferredDateFormat: 'UK' }),
    changeAppSetting({ cardSize: 'mini' }),
    changeAppSetting({ autoRedeployPlaystation: true }),
  ])
  await restart()
  expect(await getAppSetting()).toMatchObject({
    preferredDateFormat: 'UK',
    cardSize: 'mini',
    autoRedeployPlaystation: true,
    enableHubAutoUpdate: true,
  })
})
