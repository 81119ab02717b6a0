import type { ReactNode } from 'react'
import { MemoryRouter, useNavigate } from 'react-router'
import type { NavigateFunction } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { readEnvelope } from '../../../shared/bridge/wire.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { AppVarsContext } from '../bridge/app-vars.ts'
import { AppStateContainer, AppStateContext, ownWindow } from '../state/state.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { act, render } from '../testing/render.tsx'
import {
  analyticEvent,
  GoogleAnalyticsImpl,
  GoogleAnalyticsInit,
  makeGoogleAnalyticsClient,
} from './analytics.ts'

const ada = { userId: 'u1', displayName: 'Ada L.' }
const nowMs = Date.UTC(2027, 0, 4)

let fetched: { query: URLSearchParams; body: URLSearchParams; url: string }[]
const respond = vi.fn(() => Promise.resolve(new Response(null, { status: 204 })))

beforeEach(() => {
  fetched = []
  vi.setSystemTime(nowMs)
  vi.stubGlobal('fetch', (url: string, { body }: { body: URLSearchParams }) => {
    fetched.push({ url, query: new URL(url).searchParams, body })
    return respond()
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const makeClient = (options: { trackingID?: string; debugMode?: boolean } = {}) =>
  makeGoogleAnalyticsClient({
    trackingID: 'G-1',
    appVersion: 'Kelvo Hub - 1.11.0',
    debugMode: false,
    computerName: 'tower',
    ...options,
  })

const take = () => fetched.splice(0).map(({ body }) => Object.fromEntries(body))

function mount(children?: ReactNode) {
  let navigate: NavigateFunction
  function Navigator() {
    navigate = useNavigate()
    return children
  }
  const googleAnalytic = makeClient()
  const page = (user: typeof ada | null, namespace: string | null) => (
    <MemoryRouter initialEntries={['/games']}>
      <GoogleAnalyticsImpl user={user} namespace={namespace} googleAnalytic={googleAnalytic} />
      <Navigator />
    </MemoryRouter>
  )
  const { rerender, container } = render(page(null, null))
  return {
    container,
    setMember: (user: typeof ada | null, namespace: string | null) => rerender(page(user, namespace)),
    goTo: (path: string) => act(() => void navigate(path)),
  }
}

test('a page view sends its parameters in the expected order', () => {
  makeClient({ debugMode: true }).pageview({
    user: ada,
    namespace: 'nova',
    pagePath: '/games',
    pageTitle: 'Desktop App',
  })
  const [{ url, body }] = fetched as [(typeof fetched)[0]]
  expect(url).toBe(
    `https://www.google-analytics.com/g/collect?v=2&tid=G-1&cid=u1&sid=${nowMs}&_s=1&debug_mode=true&dl=%2Fgames&dt=Desktop+App`,
  )
  expect(body.toString()).toBe(
    'en=page_view&uid=u1&ep.namespace=nova&ep.page_location=%2Fgames&ep.uid=u1&up.computer_name=tower&up.user_name=Ada+L.&up.namespace=nova',
  )
})

test('every other kind of event sends its own parameters', () => {
  const client = makeClient()
  const sender = { user: ada, namespace: 'nova', pageTitle: 'Desktop App' }
  client.event({ ...sender, evCategory: 'click', evAction: 'a', evLabel: 'l', click_data: 'game' })
  client.customerSatisfactionEvent({ ...sender, evAction: 'a', evLabel: 'l' })
  client.userLoggedIn(sender)
  expect(fetched.map(({ body }) => [...body.keys()].join(' '))).toEqual([
    'en ep.namespace ep.event_category ep.event_label ep.uid ep.app_version ep.click_data _et up.computer_name up.user_name up.namespace',
    'en ep.namespace ep.event_category ep.event_label ep.user_name ep.app_version _et up.computer_name up.user_name up.namespace',
    'en ep.namespace ep.event_category ep.event_label ep.user_name ep.app_version _et up.computer_name up.user_name',
  ])
})

test('without a measurement id nothing is sent', () => {
  const client = makeClient({ trackingID: '' })
  client.pageview({ user: ada, namespace: 'nova', pagePath: '/', pageTitle: '' })
  client.userLoggedOut({ user: ada, namespace: 'nova', pageTitle: '' })
  expect(fetched).toEqual([])
})

test.each([
  ['an accepted event', () => Promise.resolve(new Response(null, { status: 204 })), []],
  ['a refusal', () => Promise.resolve(new Response(null, { status: 404 })), ['Send analytic failed']],
  ['a failure', () => Promise.reject(new Error('offline')), ['offline']],
])('%s is only logged', async (_, answer, reports) => {
  const { sent } = installPageShell()
  respond.mockImplementationOnce(answer)
  makeClient().userLoggedOut({ pageTitle: '' })
  await new Promise((resolve) => setTimeout(resolve))
  expect(sent.map(({ value }) => readEnvelope(value)?.payload)).toMatchObject(
    reports.map((text) => ({ level: 'error', text: expect.stringContaining(text) })),
  )
})

test('a click reports the innermost control with an id, even before sign-in', () => {
  const { container, setMember } = mount(
    <section data-analytic-click-data="game">
      <button data-analytic-click-data="game/show_all_games">
        <i data-analytic-click-data="" />
      </button>
      <p />
    </section>,
  )
  const press = (selector: string) =>
    container
      .querySelector(selector)!
      .dispatchEvent(new MouseEvent('mousedown', { bubbles: true, button: 2 }))
  press('i')
  press('p')
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  expect(
    take().map((body) => [body['en'], body['ep.click_data'], body['ep.uid'], body['ep.namespace']]),
  ).toEqual([
    ['kelvo.click', 'game/show_all_games', '', ''],
    ['kelvo.click', 'game', '', ''],
  ])
  setMember(ada, 'nova')
  press('p')
  expect(take()).toMatchObject([{ 'ep.uid': 'u1', 'ep.namespace': 'nova' }])
})

test('page views are sent only for known members', () => {
  const { setMember, goTo } = mount()
  setMember(null, 'nova')
  goTo('/empty-namespace')
  setMember(ada, 'nova')
  expect(take()).toEqual([])
  goTo('/ai')
  expect(take()).toMatchObject([{ en: 'page_view', 'ep.page_location': '/ai' }])
})

test('screen events are sent only for known members; launches always, and a sign-in once its member is known', () => {
  const { setMember } = mount()
  const tellAll = () => {
    analyticEvent.onGlobalClickButton('game')
    analyticEvent.onClickButton('Pause download build')
    analyticEvent.onCustomerSatisfactionClick('customer_satisfaction_sad')
    analyticEvent.onUserLoggedOut()
  }
  tellAll()
  analyticEvent.onLaunch({ isFirstLaunch: true })
  analyticEvent.onUserLoggedIn()
  expect(take().map((body) => body['en'])).toEqual(['first_launch'])
  setMember(null, 'nova')
  setMember(ada, 'nova')
  setMember({ ...ada }, 'nova')
  expect(take()).toMatchObject([{ en: 'Login', 'ep.user_name': 'Ada L.' }])
  tellAll()
  expect(take().map((body) => [body['en'], body['ep.event_label']])).toEqual([
    ['kelvo.click', 'Hub Click Event'],
    ['Pause_download_build', 'Pause download build'],
    ['customer_satisfaction_sad', 'customer_satisfaction_sad'],
    ['Logout', 'logged_out'],
  ])
})

test('no event is sent under the name of a member who has signed out', async () => {
  const vars = { GOOGLE_TRACKING_ID: 'G-1', PRODUCT_NAME: 'Kelvo Hub', APP_VERSION: '1.11.0' }
  const appVars = { vars, runtime: { COMPUTERNAME: 'TOWER' } } as unknown as AppVars
  const state = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const signIn = (session: object | null) =>
    act(() =>
      state.setState(({ app }) => ({ app: { ...app, user: ada as never, session: session as never } })),
    )
  await signIn(null)
  const { container } = render(
    <AppVarsContext value={appVars}>
      <AppStateContext value={state}>
        <MemoryRouter>
          <GoogleAnalyticsInit />
          <button data-analytic-click-data="login" />
        </MemoryRouter>
      </AppStateContext>
    </AppVarsContext>,
  )
  analyticEvent.onUserLoggedIn()
  container.querySelector('button')!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  expect(take()).toMatchObject([{ en: 'kelvo.click', 'ep.uid': '' }])
  await signIn({ namespace: 'nova' })
  expect(take()).toMatchObject([
    { en: 'Login', 'ep.app_version': 'Kelvo Hub - 1.11.0', 'up.computer_name': 'TOWER' },
  ])
})
