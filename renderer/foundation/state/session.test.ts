import { expect, test, vi } from 'vitest'

import { createMessage } from '../../../shared/bridge/wire.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { AppStateContainer, AppStateSessionHelper, ownWindow, PENDING_LINK_KEY } from './state.ts'

test('what is announced of the session is newer than the answer of the page’s start', async () => {
  const answer = Promise.withResolvers<unknown>()
  const { deliver } = installPageShell({ invoke: () => answer.promise })
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const isBound = AppStateSessionHelper.bindtoMain(container)
  deliver(SessionManagerChannels.onSessionChange.channel, createMessage(null))
  answer.resolve({ user_id: 'ada', namespace: 'nova' })
  await isBound
  expect(container.state.app).toMatchObject({ session: null, isSessionKnown: true })
})

test('who signs out leaves no link, draft or conversation to the next one, also when nobody answers', () => {
  const invoke = vi.fn<(name: string) => Promise<unknown>>(() => new Promise(() => {}))
  installPageShell({ invoke })
  const keys = [PENDING_LINK_KEY, 'setup-wizard-state', 'use-upload-build-upload-params']
  for (const key of keys) localStorage.setItem(key, 'of Ada')
  AppStateSessionHelper.clearSession()
  expect(keys.map((key) => localStorage.getItem(key))).toEqual([null, null, null])
  const asked = invoke.mock.calls.map(([name]) => name.split('/').at(-1))
  expect(asked).toEqual(expect.arrayContaining(['clearSession', 'clearChatHistory']))
})
