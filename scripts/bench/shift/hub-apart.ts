import { fork } from 'node:child_process'
import path from 'node:path'

import type { ConnectOverCDPTransport, Page } from 'playwright-core'

import { connectToPage } from '../../../test/harness/browser-hub.ts'
import type { Answers, FromHub, HubTask, ToHub } from './hub-program.ts'

export interface HubApart {
  page: Page
  ask<Name extends keyof Answers>(
    name: Name,
    ...argument: Parameters<Answers[Name]>
  ): Promise<Awaited<ReturnType<Answers[Name]>>>
  stop(): Promise<void>
}

/** Starts the hub in a separate process. The browser's driver stays in this one. */
export async function startHubApart(task: HubTask): Promise<HubApart> {
  const child = fork(path.join(import.meta.dirname, 'hub-program.ts'), { serialization: 'advanced' })
  const tell = (message: ToHub) => void child.send(message)
  const questions = new Map<number, (reply: never) => void>()
  const started = Promise.withResolvers<void>()
  let isStopping = false
  let lastQuestion = 0

  const transport: ConnectOverCDPTransport = {
    send: (cdp) => tell({ cdp }),
    close: () => transport.onclose?.(),
  }
  child.on('message', (message: FromHub) => {
    if (message === 'started') return started.resolve()
    if ('cdp' in message) return transport.onmessage?.(message.cdp)
    questions.get(message.id)?.(message.reply as never)
    questions.delete(message.id)
  })
  child.once('exit', (status) => {
    if (!isStopping) throw new Error(`The hub has ended with ${status}`)
  })

  const ask: HubApart['ask'] = (name, ...[argument]) =>
    new Promise((resolve) => {
      const id = ++lastQuestion
      questions.set(id, resolve)
      tell({ id, name, argument })
    })

  tell({ task })
  await started.promise
  return {
    page: await connectToPage(transport),
    ask,
    async stop() {
      isStopping = true
      await ask('stop')
      child.disconnect()
    },
  }
}
