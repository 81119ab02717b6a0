/**
 * A whole hub in a process of its own, for tests that kill it:
 *
 *   const hub = await startKillableHub({ folder, speed: 20, buildVars: studio.hubVars })
 *   hub.planDeath({ afterChanges: 12 })
 *   await hub.page.ask(DownloadManagerChannels.install, request)  // rejects with HubDied, sooner or later
 */
import { fork } from 'node:child_process'
import { openSync, closeSync, mkdirSync } from 'node:fs'
import path from 'node:path'
import { fileURLToPath } from 'node:url'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import { makePageClient } from '../page-client.ts'
import type { PageClient } from '../page-client.ts'
import type { Death, FromHub, HubProcessOptions, Refusals, ToHub } from './messages.ts'

const program = fileURLToPath(new URL('./hub-program.ts', import.meta.url))

/** What every question ends with when the hub is gone. */
export class HubDied extends Error {}

export interface KillableHub {
  readonly page: PageClient
  /** The exit status, or "SIGKILL". */
  readonly ended: Promise<number | string | null>
  isAlive(): boolean
  /** Without warning, as a power cut or the task manager does it. */
  kill(): Promise<void>
  /** Null takes the plan back. */
  planDeath(death: Death | null): void
  /** The disk refuses the next changes below a folder. */
  refuse(refusals: Refusals): void
  /** As the member does it. */
  quit(): Promise<void>
}

export type KillableHubOptions = Omit<HubProcessOptions, 'death'> & { death?: Death | null }

/** Rejects with `HubDied` when the hub dies while it starts, and otherwise when it refuses to start. */
export async function startKillableHub({
  death = null,
  ...options
}: KillableHubOptions): Promise<KillableHub> {
  mkdirSync(options.folder, { recursive: true })
  const output = openSync(path.join(options.folder, 'output.txt'), 'a')
  const child = fork(program, [JSON.stringify({ ...options, death } satisfies HubProcessOptions)], {
    serialization: 'advanced',
    stdio: ['ignore', output, output, 'ipc'],
  })
  closeSync(output)
  const events = new BaseAppEvent<Record<string, unknown>>()
  const questions = new Map<number, PromiseWithResolvers<unknown>>()
  let lastQuestion = 0
  const started = Promise.withResolvers<void>()
  const ended = new Promise<number | string | null>((resolve) => {
    child.once('close', (code, signal) => resolve(signal ?? code))
  })
  const dropQuestions = (why: string) => {
    for (const { reject } of questions.values()) reject(new HubDied(why))
    questions.clear()
  }
  void ended.then((end) => {
    const message = `The hub ended with ${end}`
    started.reject(end === 'SIGKILL' ? new HubDied(message) : new Error(message))
    dropQuestions(message)
  })

  child.on('message', (message: FromHub) => {
    if (message.kind === 'started') return started.resolve()
    if (message.kind === 'event') return void events.emit(message.name, message.value)
    const question = questions.get(message.id)
    questions.delete(message.id)
    if (message.kind === 'reply') question?.resolve(message.value)
    else question?.reject(new Error(message.message))
  })
  let isClosing = false
  const isAlive = () => !isClosing && child.connected && child.exitCode === null && child.signalCode === null
  const tell = (message: ToHub): void => {
    if (isAlive()) child.send(message, () => {})
  }

  const page = makePageClient({
    invoke(name, value) {
      if (!isAlive()) return Promise.reject(new HubDied('The hub is gone'))
      const id = ++lastQuestion
      const question = Promise.withResolvers<unknown>()
      questions.set(id, question)
      tell({ kind: 'invoke', id, name, value })
      return question.promise
    },
    readSync: () => {
      throw new Error('No value crosses the processes at once')
    },
    send: (name, value) => tell({ kind: 'send', name, value }),
    on(name, listener) {
      tell({ kind: 'on', name })
      return events.subscribe(name, listener)
    },
    pathForFile: () => Promise.resolve(''),
  })

  await started.promise
  return {
    page,
    ended,
    isAlive,
    planDeath: (planned) => tell({ kind: 'die', death: planned }),
    refuse: (refusals) => tell({ kind: 'refuse', refusals }),
    async kill() {
      child.kill('SIGKILL')
      await ended
    },
    async quit() {
      tell({ kind: 'quit' })
      // The window is gone at once; what the main process still says reaches nobody.
      isClosing = true
      dropQuestions('The hub is being closed')
      await ended
    },
  }
}
