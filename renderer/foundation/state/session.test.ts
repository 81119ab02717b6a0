import { expect, test, vi } from 'vitest'

import { createMessage } from '../../../shared/bridge/wire.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { AppStateContainer, AppStateSessionHelper, ownWindow, PENDING_LINK_KEY } from './state.ts'

test("a session change that is announced during the page's start is newer than the first answer", async () => {
  const answer = Promise.withResolvers<unknown>()
  const { deliver } = installPageShell({ invoke: () => answer.promise })
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const isBound = AppStateSessionHelper.bindtoMain(container)
  deliver(SessionManagerChannels.onSessionChange.channel, createMessage(null))
  answer.resolve({ user_id: 'ada', namespace: 'nova' })
  await isBound
  expect(container.state.app).toMatchObject({ session: null, isSessionKnown: true })
})

test('signing out removes links, drafts and conversations, even when the main process does not answer', () => {
  const invoke = vi.fn<(name: string) => Promise<unknown>>(() => new Promise(() => {}))
  installPageShell({ invoke })
  const keys = [PENDING_LINK_KEY, 'setup-wizard-state', 'use-upload-build-upload-params']
  for (const key of keys) localStorage.setItem(key, 'of Ada')
  AppStateSessionHelper.clearSession()
  expect(keys.map((key) => localStorage.getItem(key))).toEqual([null, null, null])
  const asked = invoke.mock.calls.map(([name]) => name.split('/').at(-1))
  expect(asked).toEqual(expect.arrayContaining(['clearSession', 'clearChatHistory']))
})
