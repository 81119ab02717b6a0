import { expect, test } from 'vitest'

import type { ChatMessage } from '../../../shared/assistant/chat.ts'
import { manualClock } from '../../../test/clock.ts'
import { makeConversations } from './conversation.ts'

test('an answer that continues after its conversation was cleared publishes and stores nothing', async () => {
  let stored: readonly ChatMessage[] = []
  const told: unknown[] = []
  const tell = (what: unknown) => void told.push(what)
  const conversations = makeConversations({
    history: {
      load: async () => [...stored],
      change: async (edit) => void (stored = edit(stored)),
      clear: async () => void (stored = []),
      close: async () => {},
    },
    clock: manualClock(0),
    page: { onText: tell, onToolStart: tell, onToolEnd: tell, onFinish: tell, onToolQuestion: tell },
  })
  const before = conversations.join()
  conversations.end()
  const now = conversations.join()
  await now.addMessageToHistory('user', { content: 'Something new' })

  before.onText('Old')
  before.onFinish({ content: 'Old' })
  await before.addMessageToHistory('assistant', { content: 'Old' })
  await before.removeLatestMessageFromUser()
  expect(before.signal.aborted).toBe(true)
  expect(told).toEqual([])
  expect(stored).toMatchObject([{ content: 'Something new' }])
  expect(conversations.underWay()).toEqual({ text: '', tools: [] })
})
