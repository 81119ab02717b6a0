/*
 * Runs the stream against a real temporary file, with a fake fetcher in place of the network. The
 * first table compares the returned error, the file's content and the last reported byte count.
 * The second measures on a manual clock how long a throttled stream takes.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { manualClock } from '../../../test/clock.ts'
import type { BlockFetcher } from './block-fetcher.ts'
import { initiateRemotePatchStream } from './remote-stream.ts'
import { makeThrottleGroup } from './speed-limit.ts'
import { StreamSpeedRegulator } from './speed-regulator.ts'

let folder = ''
let file = ''
// A new file of ten dots for each test: any byte that the stream did not write still shows as a
// dot.
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'stream-'))
  file = path.join(folder, 'a.pak')
  await writeFile(file, '..........')
})
afterEach(() => rm(folder, { recursive: true }))

interface Reply {
  status?: number
  range?: string
  pieces?: readonly unknown[]
}

/**
 * By default the reply matches the request made below. Each piece waits for the promise of the one
 * before, which is how the speed limit can hold up the body.
 */
const fetcherOf = ({ status = 206, range = 'bytes 3-6/10', pieces = [] }: Reply): BlockFetcher => ({
  async get() {
    const readBody: Awaited<ReturnType<BlockFetcher['get']>>['readBody'] = async (take) => {
      for (const piece of pieces) await take(piece)
    }
    return { status, headers: { 'content-range': range || undefined }, readBody, discard: () => {} }
  },
  head: () => Promise.reject(new Error('not asked for')),
  close: () => Promise.resolve(),
})

const clock = manualClock()
/**
 * Asks for bytes 3 to 6, both included, of a ten-byte file and writes them in place. Four bytes
 * therefore land after the first three dots.
 */
const streamOf = (reply: Reply, written: number[] = []) => ({
  url: 'https://store.example/a',
  additionalHTTPHeaders: {},
  streamInfo: {
    filePath: file,
    alreadyWritten: 0,
    sourceStartOffset: 3,
    sourceEndOffset: 6,
    sourceMaxOffset: 9,
    bytesToFetch: 4,
    destinationStartOffset: 3,
    reconstructed: true,
  },
  abortSignal: new AbortController().signal,
  fetcher: fetcherOf(reply),
  clock,
  speedRegulator: new StreamSpeedRegulator(clock),
  throttleGroup: null,
  isHashed: false,
  onBytesWrittenIntoDisk: (bytes: number) => written.push(bytes),
})

// With too few bytes, "ab" stays on disk and counts as 2, so that a retry can ask for the rest.
// With too many, the single piece of eight exceeds the four expected and is rejected before it
// reaches the writer.
test.each<[string, Reply, string | null, string, number]>([
  ['the bytes asked for', { pieces: [Buffer.from('ab'), Buffer.from('cd')] }, null, '...abcd...', 4],
  ['too few bytes', { pieces: [Buffer.from('ab')] }, 'InstallNetworkConnectionError', '...ab.....', 2],
  ['too many bytes', { pieces: [Buffer.from('abcdefgh')] }, 'InstallNetworkConnectionError', '..........', 0],
  [
    'a string instead of bytes',
    { pieces: ['abcd'] },
    'InstallNetworkUnexpectedPayloadError',
    '..........',
    0,
  ],
  ['another range', { range: 'bytes 0-3/10' }, 'InstallNetworkConnectionError', '..........', 0],
  ['the whole file', { status: 200, range: '' }, 'InstallNetworkConnectionError', '..........', 0],
  ['an error status', { status: 500 }, 'InstallNetworkNotOkError', '..........', 0],
])('what is stored and returned for a reply with %s', async (_, reply, sign, content, stored) => {
  // Starts with 0 because a refused reply never reports a count.
  const written = [0]
  const outcome = await initiateRemotePatchStream(streamOf(reply, written))
  expect(outcome._tag === 'Left' ? outcome.left.load.sign : null).toBe(sign)
  expect(await readFile(file, 'utf8')).toBe(content)
  expect(written.at(-1)).toBe(stored)
})

test.each([
  ['keeps to the limit', 0, 4000],
  ['pauses if it was faster than the limit', 10_000, 10_000],
])('a stream %s', async (_, lagMs, expectedMs) => {
  const pieces = ['a', 'b', 'c', 'd'].map((letter) => Buffer.from(letter))
  const stream = { ...streamOf({ pieces }), throttleGroup: makeThrottleGroup(1, clock) }
  const { speedRegulator } = stream
  let isDone = false
  const running = initiateRemotePatchStream(stream).finally(() => (isDone = true))
  // Waits for the first registered bytes without moving the time. By then the stream listens for
  // "lag"; a signal sent earlier would be missed.
  while (speedRegulator.currentRecord.bytes === 0) await clock.advance(0)
  const start = clock.now()
  if (lagMs > 0) speedRegulator.emit('lag', lagMs)
  // The time moves in steps of 100 ms and may overshoot, so only a lower bound is checked.
  while (!isDone) await clock.advance(100)
  expect(await running).toMatchObject({ _tag: 'Right' })
  expect(clock.now() - start).toBeGreaterThanOrEqual(expectedMs)
})
