/** The conversation of the last day, in one file. A backup holds its state before the last change. */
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
const RETRY_MS = 5000

type Change = (messages: readonly ChatMessage[]) => readonly ChatMessage[]

export interface ChatHistory {
  load(): Promise<ChatMessage[]>
  change(change: Change): Promise<void>
  clear(): Promise<void>
  /** Called when the hub quits: retries a failed save once, without waiting. */
  close(): Promise<void>
}

interface HistoryOptions {
  /** The folder "persist" in the user's data folder. */
  folder: string
  clock: Clock
}

export function makeChatHistory({ folder, clock }: HistoryOptions): ChatHistory {
  const file = path.join(folder, 'ai-chat-history')
  const backup = `${file}.backup`
  const options = { mode: 0o600, clock }
  // An answer, a vote and a failed prompt may change the file at the same time.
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
  /** The messages that could not be saved, until a retry succeeds. */
  let unsaved: readonly ChatMessage[] | null = null
  let stopWaiting = () => {}
  const load = async () => keep(unsaved ?? (await read(file)) ?? (await read(backup)) ?? [])

  const report = (error: unknown) => assistantLogger({ scope: 'chatHistory', message: { error } })

  async function write(messages: readonly ChatMessage[]): Promise<void> {
    // A damaged file must not replace the backup.
    if (await read(file)) await writeFileSafely(backup, await readFile(file), options)
    await writeFileSafely(file, serialize({ messages }), options)
  }
  async function save(messages: readonly ChatMessage[]): Promise<void> {
    stopWaiting()
    try {
      await write(messages)
      unsaved = null
    } catch (error) {
      // The retries would log the same error again.
      if (!unsaved) report(error)
      unsaved = messages
      stopWaiting = clock.after(RETRY_MS, () => void inOrder(async () => unsaved && save(unsaved)))
    }
  }

  return {
    load: () => inOrder(load),
    change: (change) => inOrder(async () => save(keep(change(await load())))).catch(report),
    clear: () =>
      inOrder(async () => {
        stopWaiting()
        unsaved = null
        await rm(file, { force: true })
        await rm(backup, { force: true })
      }).catch(report),
    close: () =>
      inOrder(async () => {
        if (unsaved) await save(unsaved)
        stopWaiting()
      }),
  }
}
