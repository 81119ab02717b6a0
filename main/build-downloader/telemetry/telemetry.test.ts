import { afterEach, beforeEach, expect, test } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import type { ProgressSummary } from '../../../shared/installers/progress-summary.ts'
import type { TelemetryReport } from '../../../shared/installers/telemetry.ts'
import { manualClock } from '../../../test/clock.ts'
import { DownloadTelemetryMapHelper } from './telemetry-maps.ts'
import { sendUnfinishedTelemetry } from './unfinished-downloads.ts'

const report = (
  controlId: string,
  downloaded: number,
  status: TelemetryReport['status'] = 'DOWNLOADING',
) => ({
  controlId,
  downloaded,
  status,
  namespace: 'studio',
  gameId: 'comet',
  buildId: 'b',
})

let posts: { url: string; body: Record<string, unknown> }[] = []
let status = 200
const answer: typeof fetch = (url, init) => {
  posts.push({ url: url as string, body: JSON.parse(init?.body as string) as Record<string, unknown> })
  return Promise.resolve(new Response('{}', { status }))
}
const printError = console.error
beforeEach(() => {
  posts = []
  status = 200
  console.error = () => {}
})
afterEach(() => {
  console.error = printError
})

function startDownloads() {
  const clock = manualClock()
  const map = DownloadTelemetryMapHelper.make(clock)
  const paused: string[] = []
  const summary = { data: { written: 7000 } } as ProgressSummary
  const reportAll = () =>
    sendUnfinishedTelemetry({
      apiParam: { urls: { baseUrl: 'https://backend.example' } as never, accessToken: 't', fetch: answer },
      downloadingTelemetries: map.getAll(),
      downloadManagerRes: {
        pauseInstallation: ({ controlId }) => (paused.push(controlId), Promise.resolve(right(null))),
        getWrittenLocalData: (controlId) => Promise.resolve(controlId === 'gone' ? null : summary),
      },
      downloadTelemetryMap: map,
      clock,
    })
  return { clock, map, paused, reportAll }
}

test('a new download starts at 0, and a report of 0 bytes does not change the known value', () => {
  const { map } = startDownloads()
  const downloaded = [1234, 5000, 0].map((bytes) => {
    map.addOrUpdate(report('a', bytes))
    return map.getByControlId('a')?.downloaded
  })
  expect(downloaded).toEqual([0, 5000, 5000])
})

test('a download that is interrupted by quitting is paused and reported: first its duration, then its size', async () => {
  const { clock, map, paused, reportAll } = startDownloads()
  map.addOrUpdate(report('a', 0))
  map.addOrUpdate(report('a', 2000))
  map.addOrUpdate(report('gone', 0))
  await clock.advance(1500)
  await reportAll()
  expect(paused).toEqual(['a', 'gone'])
  expect(map.getAll().map(({ status: is, downloaded }) => [is, downloaded])).toEqual([
    ['PAUSED', 7000],
    ['DOWNLOADING', 0],
  ])
  expect(posts.map(({ url }) => url)).toEqual(
    Array(2).fill('https://backend.example/tenantmanager/tenants/studio/usages'),
  )
  const sent = { game_id: 'comet', build_id: 'b', resource_name: 'desktop_app', is_success: false }
  expect(posts.map(({ body }) => body)).toEqual([
    { ...sent, metric_name: 'download_time', value: '2s' },
    { ...sent, metric_name: 'download_size', value: '5000' },
  ])
})

test('the size of a download is not reported if reporting its duration has failed', async () => {
  const { map, reportAll } = startDownloads()
  status = 400
  map.addOrUpdate(report('a', 0))
  await reportAll()
  expect(posts.map(({ body }) => body['metric_name'])).toEqual(['download_time'])
})
