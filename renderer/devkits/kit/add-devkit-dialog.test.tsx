import { Activity } from 'react'
import { expect, test, vi } from 'vitest'

import { ToastNotificationSuite } from '../../foundation/overlay/overlay.ts'
import {
  AppStateContainer,
  AppStateContext,
  changeApp,
  CurrentUser,
  ownWindow,
} from '../../foundation/state/state.ts'
import { DialogRootElement } from '../../widgets/app/dialogs/dialog.tsx'
import { act, click, find, render, type } from '../../widgets/testing.tsx'
import { AddDevkitDialog } from './add-devkit-dialog.tsx'

test('the dialog also closes if the devkit is added during a network outage, which hides the page', async () => {
  const { promise: adding, resolve: end } = Promise.withResolvers<null>()
  const onClose = vi.fn()
  const makePage = (mode: 'visible' | 'hidden') => (
    <DialogRootElement.ProvideFromNewElement>
      <Activity mode={mode}>
        <AddDevkitDialog known={[]} onAdd={() => adding} onClose={onClose} />
      </Activity>
    </DialogRootElement.ProvideFromNewElement>
  )
  const { rerender } = render(makePage('visible'))
  type(find('input'), '192.0.2.45')
  click(find('button', 'Add'))
  rerender(makePage('hidden'))
  await act(async () => end(null))
  expect(onClose).toHaveBeenCalledOnce()
})

test('a devkit that is listed before its tool has ended is not called "already registered"', () => {
  const makePage = (known: string[]) => (
    <DialogRootElement.ProvideFromNewElement>
      <AddDevkitDialog known={known} onAdd={() => new Promise(() => {})} onClose={() => {}} />
    </DialogRootElement.ProvideFromNewElement>
  )
  const { rerender } = render(makePage([]))
  type(find('input'), '192.0.2.45')
  click(find('button', 'Add'))
  rerender(makePage(['192.0.2.45']))
  expect(document.body.textContent).not.toContain('already registered')
})

test.each([
  ['the member still learns why a devkit could not be added', 'ada', true],
  ['another member who has signed in learns nothing about it', 'luis', false],
])('after the dialog was closed, %s', async (_what, user_id, isShown) => {
  const { promise: adding, resolve: end } = Promise.withResolvers<string>()
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const makePage = (isOpen: boolean) => (
    <AppStateContext value={container}>
      <DialogRootElement.ProvideFromNewElement>
        <ToastNotificationSuite.Provide>
          <CurrentUser.Context value={{ userId: 'ada' } as never}>
            {isOpen && <AddDevkitDialog known={[]} onAdd={() => adding} onClose={() => {}} />}
          </CurrentUser.Context>
        </ToastNotificationSuite.Provide>
      </DialogRootElement.ProvideFromNewElement>
    </AppStateContext>
  )
  const { rerender } = render(makePage(true))
  type(find('input'), '192.0.2.45')
  click(find('button', 'Add'))
  rerender(makePage(false))
  await act(() => changeApp(container, { session: { user_id } as never }))
  await act(async () => end('The devkit is asleep'))
  expect(document.body.textContent.includes('192.0.2.45: The devkit is asleep')).toBe(isShown)
})
