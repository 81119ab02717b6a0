/** The conversation of the last day, in one file with a copy of its state before the last change. */
import { readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import { deserialize, serialize } from 'node:v8'

import { ChatHistoryCodec } from '../../shared/assistant/chat.ts'
import type { ChatMessage } from '../../shared/assistant/chat.ts'
import { DAY_MS } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { inTurn } from '../../shared/core/in-turn.ts'
import { writeFileSafely } from '../files/write-file.ts'
import { assistantLogger } from '../frame/logs/logs.ts'

const KEPT_MS = DAY_MS
const MOST_MESSAGES = 40

type Change = (messages: readonly ChatMessage[]) => readonly ChatMessage[]

export interface ChatHistory {
  load(): Promise<ChatMessage[]>
  change(change: Change): Promise<void>
  clear(): Promise<void>
}

interface HistoryOptions {
  /** The folder "persist" of the user's data. */
  folder: string
  clock: Clock
}

export function makeChatHistory({ folder, clock }: HistoryOptions): ChatHistory {
  const file = path.join(folder, 'ai-chat-history')
  const backup = `${file}.backup`
  const options = { mode: 0o600, clock }
  // An answer, a vote and a failed prompt may all want to change the file at once.
  const inOrder = inTurn()

  const keep = (messages: readonly ChatMessage[]) =>
    messages.filter(({ timestamp }) => clock.now() - timestamp < KEPT_MS).slice(-MOST_MESSAGES)

  async function read(from: string): Promise<ChatMessage[] | null> {
    try {
      const history: unknown = deserialize(await readFile(from))
      return ChatHistoryCodec.is(history) ? keep(history.messages) : null
    } catch {
      return null
    }
  }
  const load = async () => (await read(file)) ?? (await read(backup)) ?? []

  async function save(messages: readonly ChatMessage[]): Promise<void> {
    // Only what can be read may take the place of the copy.
    if (await read(file)) await writeFileSafely(backup, await readFile(file), options)
    await writeFileSafely(file, serialize({ messages }), options)
  }

  const report = (error: unknown) => assistantLogger({ scope: 'chatHistory', message: { error } })
  return {
    load: () => inOrder(load),
    change: (change) => inOrder(async () => save(keep(change(await load())))).catch(report),
    clear: () =>
      inOrder(async () => {
        await rm(file, { force: true })
        await rm(backup, { force: true })
      }).catch(report),
  }
}
