import { expect, onTestFinished, test, vi } from 'vitest'

import { AppStateSessionHelper } from '../../foundation/state/state.ts'
import { shortenPauses, startScreenTest } from '../testing/screen-test.tsx'
import { SignInGate } from './sign-in-gate.tsx'

test('a member whose code has expired can start again, and a late reply to the first request is ignored', async () => {
  const { studio, shell, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt')
  const opened: URL[] = []
  vi.stubGlobal('open', (url: string) => opened.push(new URL(url)))
  onTestFinished(() => void vi.unstubAllGlobals())
  const page = await open(<p>The hub</p>, { as: null, gates: [SignInGate] })
  /** Clicks the member's name on the studio's page, then opens the link that the browser would pass to the system. */
  const answer = async (request = opened.at(-1)!) => {
    const url = `${studio.baseUrl}/login/as/${ada.userId}${request.search}`
    shell.openUrl((await fetch(url, { redirect: 'manual' })).headers.get('location')!)
  }

  await page.press('Log in')
  await page.sees('Waiting for the login process')
  studio.faults.next('POST /iam/v3/oauth/token', { status: 400, body: { error: 'invalid_grant' } })
  await answer()
  await page.sees('The login session has expired')
  await page.press('Refresh')
  await page.sees('Waiting for the login process')
  await answer(opened[0])
  await page.press('here')
  await vi.waitFor(() => expect(opened).toHaveLength(3))
  await answer()
  await page.sees('The hub')
  expect(studio.requests.filter(({ path }) => path === '/iam/v3/oauth/token')).toHaveLength(2)
})

test("a member isn't asked to sign in again while their token is renewed", async () => {
  const { studio, makeSession, open } = await startScreenTest()
  shortenPauses()
  await AppStateSessionHelper.setSession(makeSession(studio.world.member('Ada Brandt')))
  const studioIsBack = studio.faults.every('*', { drop: true })
  const renewal = AppStateSessionHelper.refreshSession()

  const page = await open(<p>The hub</p>, { as: null, gates: [SignInGate] })
  await page.sees('Fetching data')
  expect(document.body.textContent).not.toContain('Log in')
  await page.sees('No network connection')
  studioIsBack()
  await renewal
  await page.sees('The hub')
})
