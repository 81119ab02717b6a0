/** Installs a build as the page does, and measures the load on the hub. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'

import { sleep } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { DownloadManagerChannels as Downloads } from '../../../shared/installers/download-manager-channels.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { makePageClient } from '../../../test/harness/page-client.ts'
import type { FromBenchHub, FromPage, HubTask } from './hub-process.ts'
import { run } from './processes.ts'
import type { RequestTask } from './request-process.ts'
import type { StudioPlace } from './studio-process.ts'

/**
 * This is the pause after an answer, not a period. If an answer takes 3 ms, the next call starts
 * about 8 ms after the previous one.
 */
const CALL_EVERY_MS = 5

/**
 * Forks the hub and resolves once the child has sent 'started'. From then on two kinds of message
 * come back: events, which carry a name and go to the subscribers, and replies, which carry the
 * number of the call they belong to. The number is what lets several calls wait at the same time,
 * such as the install request and the calls that measure the delay.
 */
async function startHubProcess(task: HubTask) {
  const child = fork(path.join(import.meta.dirname, 'hub-process.ts'), [JSON.stringify(task)])
  const events = new BaseAppEvent<Record<string, unknown>>()
  const calls = new Map<number, (reply: unknown) => void>()
  let lastCall = 0
  const tell = (message: FromPage) => void child.send(message)

  const { promise: started, resolve } = Promise.withResolvers<void>()
  child.on('message', (message: FromBenchHub) => {
    if (message === 'started') return resolve()
    // The check for 'started' has to come first, because the "in" operator throws on a string.
    if ('name' in message) return void events.emit(message.name, JSON.parse(message.text))
    calls.get(message.call)?.(JSON.parse(message.text))
    calls.delete(message.call)
  })
  const { promise: died, reject } = Promise.withResolvers<never>()
  child.once('exit', () => reject(new Error('The hub has ended')))
  // The hub also exits when end() kills it, and by then nobody may be waiting for this promise.
  // Without a handler, Node would treat the rejection as unhandled and end the benchmark.
  died.catch(() => {})

  function call(name: string, content: FromPage['content']): Promise<unknown> {
    const id = ++lastCall
    tell({ call: id, name, content })
    // The race makes a call fail when the hub exits, instead of waiting forever for a reply.
    // Adding the entry after sending is fine, because a reply is handled in a later turn of the
    // event loop.
    return Promise.race([died, new Promise((answer) => calls.set(id, answer))])
  }

  await Promise.race([died, started])
  return {
    pid: child.pid!,
    page: makePageClient({
      // JSON.stringify returns undefined for undefined, so a call without a value sends the text
      // "null".
      invoke: (name, value) => call(name, { text: JSON.stringify(value) ?? 'null' }),
      readSync: () => null,
      send: (name, value) => tell({ call: null, name, content: { text: JSON.stringify(value) } }),
      on: (name, listener) => events.subscribe(name, listener),
      pathForFile: async () => '',
    }),
    // Hands over just the path, so this process neither holds nor serializes the large request.
    askFromFile: (file: string) => call('', { file }),
    async end() {
      child.kill()
      await once(child, 'exit')
    },
  }
}

export interface HubCost {
  seconds: number
  /** The peak of the whole process since the page has requested the install. */
  peakMemoryMB: number
  /** The slowest answer to other calls, which the page sends continuously during the install. */
  slowestAnswerMs: number
}

/**
 * Signs the page in, listens for the end of the install, has another process write the request,
 * and resets the peak memory last before the clock starts. Preparing the request is therefore not
 * part of the measured time.
 */
export async function installWithHub(place: StudioPlace, folder: string): Promise<HubCost> {
  const hub = await startHubProcess({ folder, buildVars: place.hubVars })
  const { page, pid } = hub
  await page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(place.session)!)
  const finished = page.hear(Downloads.installationFinish)
  page.watch(Downloads.installationStatus, 'bench')
  const request = path.join(folder, 'request.txt')
  const task: RequestTask = { file: request, place }
  await run(process.execPath, path.join(import.meta.dirname, 'request-process.ts'), JSON.stringify(task))

  // Resets the peak memory that the system has recorded.
  writeFileSync(`/proc/${pid}/clear_refs`, '5')
  const start = performance.now()
  let isRefused = false
  // Not awaited, because the loop below has to run while the install is in progress. A Left answer
  // sets the flag, which the loop checks before its next call.
  void hub.askFromFile(request).then((answer) => {
    isRefused = isLeft(answer as Result<unknown, unknown>)
  })
  let slowestAnswerMs = 0
  // The end is noticed between two calls, so the measured time can exceed the real one by one
  // answer and one pause.
  while (finished.all.length === 0) {
    if (isRefused) throw new Error('The hub has rejected the install')
    const askedMs = performance.now()
    await page.ask(Downloads.getControls, [])
    slowestAnswerMs = Math.max(slowestAnswerMs, performance.now() - askedMs)
    await sleep(CALL_EVERY_MS)
  }
  const seconds = (performance.now() - start) / 1000
  // This has to be read while the hub still runs, since its entry in /proc disappears with it. The
  // value is in kB, so 409,600 becomes 400 MB below.
  const peak = /^VmHWM:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]
  await hub.end()
  return { seconds, peakMemoryMB: Number(peak) / 1024, slowestAnswerMs }
}
