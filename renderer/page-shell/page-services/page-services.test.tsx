import { expect, onTestFinished, test, vi } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { supportOf } from '../../../studio/services/diagnostics.ts'
import { UNTIL_CLOSED_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { AppStateSessionHelper } from '../../foundation/state/state.ts'
import { render } from '../../foundation/testing/render.tsx'
import { installPageShell } from '../../foundation/testing/page-shell.ts'
import { SignInGate } from '../sign-in/sign-in-gate.tsx'
import { startScreenTest } from '../testing/screen-test.tsx'
import { describeActivity } from './activity-log.ts'
import { refreshSessionWhenRefused } from './refresh-session.ts'

test('several refused calls cause one token renewal, and a call refused right after it causes none', async () => {
  const refreshed = Promise.withResolvers()
  const invoke = vi.fn(() => refreshed.promise)
  installPageShell({ invoke })
  const now = vi.spyOn(performance, 'now').mockReturnValue(0)
  onTestFinished(() => now.mockRestore())
  onTestFinished(refreshSessionWhenRefused(() => {}))
  const refuse = (code: number) =>
    Promise.all(fetchGuardEvents.emit('error', FetchErrorWithResponse.make({ code, url: '' })))

  await refuse(403)
  expect(invoke).toHaveBeenCalledTimes(0)
  const first = refuse(401)
  refreshed.resolve(right({}))
  await first
  await refuse(401)
  expect(invoke).toHaveBeenCalledTimes(1)
  now.mockReturnValue(60_000)
  await refuse(401)
  expect(invoke).toHaveBeenCalledTimes(2)
})

test('the activity log contains no text that the member has typed', () => {
  const { container } = render(
    <form className="Search">
      <input type="search" placeholder="Find" defaultValue="secret" data-user="ada" />
      <button type="button" title="Go">
        Search
        <i>
          <svg />
        </i>
      </button>
      <p>private words</p>
    </form>,
  )
  const of = (selector: string) => container.querySelector(selector)!
  expect(describeActivity('click', of('svg'))).toEqual({
    event: 'click',
    name: 'button',
    attributes: [{ type: 'button' }, { title: 'Go' }],
    path: { tagName: 'div > form > button > i > svg', className: 'search' },
    textContent: 'Search',
  })
  expect(describeActivity('keyup', of('input'))).toEqual({
    event: 'keyup',
    name: 'input',
    attributes: [{ type: 'search' }, { placeholder: 'Find' }],
    path: { tagName: 'div > form > input', className: 'search' },
  })
  expect(JSON.stringify(describeActivity('click', of('p')))).not.toContain('private')
})

test('a page that keeps crashing is reported once, and always offers a way out', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => void vi.restoreAllMocks())
  const Crash = () => {
    throw new Error('Nothing to draw')
  }
  const crash = async () => {
    const page = await open(<Crash />, { as: ada })
    await page.sees('Unknown Error')
    await page.find('Refresh')
  }
  const reports = () => supportOf(studio.world).sessions.map(({ isCommitted }) => isCommitted)

  studio.faults.next('PUT *', { status: 400 })
  await crash()
  expect(reports()).toEqual([false])
  await crash()
  await crash()
  expect(reports()).toEqual([false, true])
})

test('a message that stays until it is closed is shown only while its member is signed in', async () => {
  const { studio, makeSession, open } = await startScreenTest()
  const [ada, luis] = [studio.world.member('Ada Brandt'), studio.world.member('Luis Ferreira')]
  const notifiers: ReturnType<typeof useNotify>[] = []
  const Uploads = () => {
    notifiers.push(useNotify())
    return 'All uploads'
  }
  const page = await open(<Uploads />, { as: ada, gates: [SignInGate] })
  await page.sees('All uploads')
  const { warn } = notifiers.at(-1)!
  warn('Storm could not be uploaded', UNTIL_CLOSED_MS)
  await page.sees('Storm could not be uploaded')

  AppStateSessionHelper.clearSession()
  await page.sees('Log in')
  warn('Comet could not be uploaded', UNTIL_CLOSED_MS)
  warn('Copied')
  await page.sees('Copied')
  await page.seesNot('could not be uploaded')

  await AppStateSessionHelper.setSession(makeSession(ada))
  await page.sees('Storm could not be uploaded')
  await page.sees('Comet could not be uploaded')
  await AppStateSessionHelper.setSession(makeSession(luis))
  await page.seesNot('could not be uploaded')
})
