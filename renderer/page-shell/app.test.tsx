import { Link } from 'react-router'
import { expect, test, vi } from 'vitest'

import { DAY_MS, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import type { Member } from '../../studio/world/rows.ts'
import { revokeSampleToken } from '../../studio/world/sessions.ts'
import { AppVarsContext, unsafeConsumeAppVars } from '../foundation/bridge/app-vars.ts'
import { AppStateSessionHelper } from '../foundation/state/state.ts'
import { startMainProcess } from '../foundation/testing/main-process.ts'
import { installPageShell } from '../foundation/testing/page-shell.ts'
import { act, render } from '../foundation/testing/render.tsx'
import { standInWindow } from '../widgets/stand-in-window.ts'
import { App } from './app.tsx'
import { ClientCredentialsHelper } from './client-credentials.ts'
import { useGameConfig } from './data/games.ts'
import { SignInGate } from './sign-in/sign-in-gate.tsx'
import { startPage } from './start-page.ts'
import { shortenPauses, startScreenTest } from './testing/screen-test.tsx'

const vars = { REDIRECT_URI: 'kelvo-hub://', NIMBREL_BASE_URL: 'https://a.test/own', APP_VERSION: '1.11.0' }

test("for a member who is signed in at the start, the member's record is requested only once", async () => {
  const { studio, makeSession } = await startMainProcess()
  const ada = studio.world.member('Ada Brandt')
  await AppStateSessionHelper.setSession(makeSession(ada))
  const { container } = startPage(unsafeConsumeAppVars())!
  await vi.waitFor(() => expect(container.state.app.user?.userId).toBe(ada.userId))
  expect(studio.requests.filter(({ path }) => path === '/iam/v3/admin/users/me')).toHaveLength(1)
})

test('a member whose token has expired at the start gets in as soon as the token is renewed', async () => {
  const { studio, makeSession, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt')
  const session = makeSession(ada)
  await AppStateSessionHelper.setSession(session)
  revokeSampleToken(studio.world, session.access_token)
  const { sees } = await open(<p>The hub</p>, { as: null })
  await sees('The hub')
  const answers = studio.requests.filter(({ path }) => path === '/iam/v3/admin/users/me')
  expect(answers.map(({ status }) => status)).toEqual([401, 200])
})

test("the window's buttons are there even while the session waits for the network", async () => {
  const { shell, asked } = standInWindow()
  const invoke = (name: string, value: unknown) =>
    name.endsWith('safeGetSession') ? new Promise(() => {}) : shell.invoke(name, value)
  installPageShell({ ...shell, invoke })
  const appVars = { vars, runtime: {} } as unknown as AppVars
  const { container } = render(
    <AppVarsContext value={appVars}>
      <App />
    </AppVarsContext>,
  )
  expect(container.querySelectorAll('header button')).toHaveLength(4)
  expect(container.querySelector('[role=alert]')).toBeNull()

  const frame = () => startPage(appVars)!.container.state.ui.frame
  await act(() => vi.waitFor(() => expect(frame()).not.toBeNull()))
  await act(async () => frame()?.onMaximize?.())
  expect([frame()?.onMaximize, asked.at(-1)]).toEqual([undefined, 'maximize'])
  await act(async () => frame()?.onUnmaximize?.())
  expect(frame()).toMatchObject({ onMaximize: expect.any(Function), onMinimize: expect.any(Function) })
})

test.each([
  [{}, { loginUrl: 'https://a.test/own/login', clientId: null, namespace: null }],
  [
    { CLIENT_ID: '', NAMESPACE: 'studio' },
    { clientId: null, namespace: 'studio' },
  ],
  [{ DEBUG_OVERRIDE_LOGIN_URL: 'https://b.test/sign-in?x=1' }, { loginUrl: 'https://b.test/sign-in?x=1' }],
  [{ REDIRECT_URI: 'kelvo-hub' }, null],
])('with the settings %j, members sign in with %j', (changes, expected) => {
  const credentials = ClientCredentialsHelper.fromAppVars({ vars: { ...vars, ...changes } } as AppVars)
  const shown = credentials && { ...credentials, loginUrl: credentials.loginUrl.href }
  if (expected) expect(shown).toMatchObject(expected)
  else expect(shown).toBeNull()
})

test("a member whose record can't be read can retry", async () => {
  const { studio, open } = await startScreenTest()
  const answerAgain = studio.faults.every('GET /iam/v3/admin/users/me', { status: 403 })
  const page = await open(<p>The hub</p>, { as: studio.world.member('Ada Brandt') })
  await page.find('Retry')
  answerAgain()
  await page.press('Retry')
  await page.sees('The hub')
})

test("a member whose token can't be renewed sees the reason, and gets in once renewing works again", async () => {
  const { studio, open } = await startScreenTest()
  shortenPauses()
  const endOutage = studio.faults.every('POST /iam/v3/oauth/token', { status: 503 })
  const acceptToken = studio.faults.every('GET /iam/v3/admin/users/me', { status: 401 })
  const page = await open(<p>The hub</p>, { as: studio.world.member('Ada Brandt') })
  await page.sees('Sign-in service not available')
  await page.find('Log out')
  acceptToken()
  endOutage()
  await page.sees('The hub')
})

test("an open page gives way to the reason while its expired token can't be renewed, and then continues", async () => {
  let aheadMs = 0
  const clock: Clock = { now: () => Date.now() + aheadMs, after: (ms, run) => systemClock.after(ms, run) }
  const { studio, open } = await startScreenTest({ clock })
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  function OpenPage() {
    const { data, error, refetch } = useGameConfig({ namespace: ada.namespace, gameId: comet.id })
    return (
      <button type="button" onClick={() => void refetch()}>
        {error ? 'It has failed' : data ? 'It is here' : 'It is loading'}
      </button>
    )
  }
  const page = await open(<OpenPage />, { as: ada })
  await page.sees('It is here')
  shortenPauses()
  aheadMs = DAY_MS
  const faults = [
    studio.faults.every('POST /iam/v3/oauth/token', { status: 503 }),
    studio.faults.every('GET *', { status: 401 }),
  ]
  await page.press('It is here')
  await page.sees('Sign-in service not available')
  await page.find('Log out')
  faults.forEach((end) => end())
  await page.seesNot('Sign-in service not available')
  await page.find('It is here')
})

test('a member whose record is refused for good can log out and use another account', async () => {
  const { studio, makeSession, open } = await startScreenTest()
  const isBack = studio.faults.every('GET /iam/v3/admin/users/me', { status: 403 })
  const page = await open(<p>The hub</p>, { as: studio.world.member('Ada Brandt'), gates: [SignInGate] })
  await page.press('Log out')
  isBack()
  await page.find('Log in')
  await AppStateSessionHelper.setSession(makeSession(studio.world.member('Bob Castell')))
  await page.sees('The hub')
})

test('after signing in again, the same member returns to the last page, while another member starts afresh', async () => {
  const { studio, makeSession, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt')
  const Start = () => <Link to="/inner?page=2">Go in</Link>
  const routes = [{ path: '/start', Component: Start }]
  const page = await open({ routes }, { as: ada, at: '/start', gates: [SignInGate] })
  await page.press('Go in')
  await page.sees('at /inner?page=2')

  const signInAgain = async (member: Member) => {
    studio.faults.next('POST /iam/v3/oauth/token', { status: 400 })
    await AppStateSessionHelper.refreshSession()
    await page.find('Log in')
    await AppStateSessionHelper.setSession(makeSession(member))
  }
  await signInAgain(ada)
  await page.sees('at /inner?page=2')
  await signInAgain(studio.world.member('Bob Castell'))
  await page.find('Go in')
})
