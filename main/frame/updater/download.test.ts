import { mkdtemp, readFile, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { SelfUpdateDownloadProgress } from '../../../shared/frame/updater/channels.ts'
import { manualClock } from '../../../test/clock.ts'
import { downloadUpdateBinary } from './download.ts'
import { fetchLatestManifest } from './feed.ts'

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-download-'))
})
afterEach(() => rm(folder, { recursive: true }))

/** Starts a download whose pieces the test sends. */
function start(reply?: (body: ReadableStream<Uint8Array>) => Response) {
  const clock = manualClock()
  const installerPath = path.join(folder, 'installer.exe')
  const reports: SelfUpdateDownloadProgress[] = []
  const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>()
  const writer = writable.getWriter()
  const urls: string[] = []
  const fetch = (url: unknown, options?: RequestInit) =>
    new Promise<Response>((resolve, reject) => {
      urls.push(String(url))
      options?.signal?.addEventListener('abort', () => reject(new Error('aborted')))
      // As in a real reply, aborting the request also ends the body.
      if (reply)
        resolve(reply(readable.pipeThrough(new TransformStream(), { signal: options?.signal ?? undefined })))
    })
  const outcome = downloadUpdateBinary({
    selfUpdateUrl: 'https://updates.example/win/stable/',
    fileName: 'hub 1.exe',
    installerPath,
    fetch: fetch as typeof globalThis.fetch,
    // The time of day must not matter for a download.
    clock: { ...clock, now: () => 0 },
    onCancellable() {},
    onProgress: (progress) => reports.push(progress),
  })
  const send = async (text: string) => {
    await writer.write(new TextEncoder().encode(text))
    await vi.waitFor(async () =>
      expect(await readFile(installerPath, 'utf8')).toMatch(new RegExp(`${text}$`)),
    )
    await clock.advance(200)
  }
  return { clock, outcome, reports, send, urls, end: () => writer.close() }
}

test('progress is reported only when data has arrived, with a total only if the server names it', async () => {
  const { clock, outcome, reports, send, urls, end } = start((body) => new Response(body))
  await send('abc')
  await clock.advance(9000)
  await send('de')
  await end()
  expect(await outcome).toMatchObject({ right: 'completed' })
  expect(urls).toEqual(['https://updates.example/win/stable/hub%201.exe'])
  expect(reports).toEqual([
    { total: null, transferred: 3 },
    { total: null, transferred: 5 },
  ])
  expect(await readFile(path.join(folder, 'installer.exe'), 'utf8')).toBe('abcde')
  await clock.advance(1000)
  expect(clock.pending()).toBe(0)
})

test('a download ends when no data has arrived for more than ten seconds', async () => {
  const stuck = start((body) => new Response(body, { headers: { 'content-length': '9' } }))
  await stuck.send('abc')
  expect(stuck.reports).toEqual([{ total: 9, transferred: 3 }])
  await stuck.clock.advance(10_000)
  expect(stuck.clock.pending()).toBe(1)
  await stuck.clock.advance(400)
  expect(await stuck.outcome).toMatchObject({ right: 'not completed' })

  const unanswered = start()
  await unanswered.clock.advance(10_400)
  expect(await unanswered.outcome).toMatchObject({ right: 'not completed' })
})

test('a feed that never answers ends the check after twenty seconds', async () => {
  const clock = manualClock()
  const fetch = (_url: unknown, options?: RequestInit) =>
    new Promise<Response>((_resolve, reject) => {
      options?.signal?.addEventListener('abort', () => reject(options.signal?.reason as Error))
    })
  const check = fetchLatestManifest('https://updates.example/', {
    clock,
    fetch: fetch as typeof globalThis.fetch,
  })
  await clock.advance(20_000)
  expect(await check).toMatchObject({ left: { load: { sign: 'CheckUpdateNetworkError' } } })
})
