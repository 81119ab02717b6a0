import path from 'node:path'

import { expect, test } from 'vitest'

import { isLeft } from '../../../shared/core/result.ts'
import { hurriedClock, manualClock } from '../../../test/clock.ts'
import { startLoopbackServer } from '../../../test/loopback-server.ts'
import { makeDiffCacheReader } from './diff-cache.ts'
import { makeBuildInfoDifferBinding } from './differ.ts'
import { listObsoletePaths } from './manifest-diff.ts'
import { isLocalAddress } from './remote-pass.ts'

const request = { filePath: 'a', summaryFileURL: 'b', referenceFileURL: 'c' }
const differOf = (script: string) => makeBuildInfoDifferBinding([process.execPath, '-e', script])

test.each([
  ['prints nothing', differOf(''), 'BuildInfoDifferBinding.OutputInvalid'],
  ['prints another record', differOf('console.log("{}")'), 'BuildInfoDifferBinding.OutputInvalid'],
  ['does not exist', makeBuildInfoDifferBinding(['/no/such/differ']), 'BuildInfoDifferBinding.SpawnError'],
])('a differ that %s causes an error', async (_, differ, sign) => {
  expect(await differ.diff(request)).toMatchObject({ left: { load: { sign } } })
})

test('the output of a differ is used whatever its exit code, and a stop ends the differ', async () => {
  const spans = { missingBlockSpans: [], foundBlockSpans: [] }
  const failing = differOf(`process.stdout.write('${JSON.stringify(spans)}'); process.exitCode = 3`)
  expect(await failing.diff(request)).toMatchObject({ right: spans })

  const hanging = differOf('setInterval(() => {}, 1000)')
  hanging.controller.subscribe('start', () => setImmediate(() => hanging.controller.emit('stop', null)))
  expect(await hanging.diff(request)).toMatchObject({
    left: { load: { sign: 'BuildInfoDifferBinding.Cancelled' } },
  })
})

test('the output of a differ is used even while a program that it has started keeps it open', async () => {
  const script = `
    const wait = 'setInterval(() => {}, 1000)'
    const other = child_process.spawn(process.execPath, ['-e', wait], { stdio: 'inherit', detached: true })
    other.unref()
    const span = { startBlock: 0, endBlock: 0, blockSize: 1, matchOffset: other.pid }
    console.log(JSON.stringify({ missingBlockSpans: [], foundBlockSpans: [span] }))`
  const differ = makeBuildInfoDifferBinding([process.execPath, '-e', script], hurriedClock(50))
  const found = await differ.diff(request)
  if (isLeft(found)) throw new Error(found.left.load.sign)
  process.kill(found.right.foundBlockSpans[0]!.matchOffset)
})

test('each address of a diff cache is tried, and then the first one again', async () => {
  const server = await startLoopbackServer(({ path }) => ({ status: path.startsWith('/busy') ? 503 : 404 }))
  const clock = manualClock()
  const baseUrls = ['busy', 'gone'].map((name) => `${server.url}/${name}/`)
  const read = makeDiffCacheReader(
    { summaryFile: '', baseUrls, diffCaches: [{ filePath: 'a.pak', diffFile: 'd1' }], inProgress: false },
    { fetch, clock, signal: new AbortController().signal },
  )
  expect(await read('b.pak')).toBeNull()
  let isDone = false
  const reading = read('a.pak').finally(() => (isDone = true))
  const start = clock.now()
  while (!isDone) await clock.advance(100)
  expect(await reading).toBeNull()
  expect(server.requests.map(({ path }) => path)).toEqual(['/busy/d1', '/gone/d1', '/busy/d1'])
  expect(clock.now() - start).toBeGreaterThanOrEqual(2000)
  await server.close()
})

test('an endless reply of a diff cache is cancelled', async () => {
  const piece = new TextEncoder().encode('[]'.padEnd(1000))
  let sent = 0
  const body = () => new ReadableStream({ pull: (stream) => (sent++, stream.enqueue(piece)) })
  const read = makeDiffCacheReader(
    {
      summaryFile: '',
      baseUrls: ['http://store/'],
      diffCaches: [{ filePath: 'a.pak', diffFile: 'd1' }],
      inProgress: false,
    },
    {
      fetch: () => Promise.resolve(new Response(body())),
      clock: manualClock(),
      signal: new AbortController().signal,
      mostBytes: 5000,
    },
  )
  expect(await read('a.pak')).toBeNull()
  expect(sent).toBeLessThan(10)
})

const named = path.resolve('/game/named.txt')

test.each([
  ['linux', [named, 'Data/Renamed.txt', 'dropped.txt']],
  ['win32', [named, 'dropped.txt']],
  ['darwin', [named, 'dropped.txt']],
] as const)(
  'on %s a file whose name changes only in letter case is obsolete only if the system distinguishes case',
  async (platform, expected) => {
    const files = (...paths: string[]) => ({ files: paths.map((path) => ({ path })) })
    const obsoleteFiles = ['named.txt', '../outside.txt', 'data/renamed.txt'].map((path) => ({ path }))
    const manifest = { ...files('data/renamed.txt'), obsoleteFiles }
    const existingManifest = files('Data/Renamed.txt', 'dropped.txt', '../../etc/hosts')
    const asked = { appDirectory: '/game', manifest, existingManifest } as unknown as Parameters<
      typeof listObsoletePaths
    >[0]
    expect(await listObsoletePaths(asked, platform)).toEqual(expected)
  },
)

test.each([
  ['http://localhost:80/a', true],
  ['http://127.0.0.1/a', true],
  ['https://10.20.30.40:8080/a?b', true],
  ['https://store.example/127.0.0.1', false],
  ['https://1.2.3.4.example/', false],
])('%s is local: %s', (url, expected) => {
  expect(isLocalAddress(url)).toBe(expected)
})
