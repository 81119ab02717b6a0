import { expect, test } from 'vitest'

import { manualClock } from '../../../test/clock.ts'
import { makeSpeedTestManager } from './speed-test.ts'

const HOUR_MS = 3_600_000

function setUp() {
  const clock = manualClock()
  let figures: unknown = { speed: 480, unit: 'Kbps', isDone: false }
  let opened = 0
  let closed = 0
  const manager = makeSpeedTestManager({
    address: 'https://speed.example/',
    clock,
    async openHiddenPage() {
      opened++
      return {
        evaluate: async () => figures,
        close() {
          closed++
        },
      }
    },
  })
  return {
    clock,
    manager,
    show: (shown: unknown) => (figures = shown),
    pages: () => ({ opened, closed }),
  }
}
const done = { speed: 510, unit: 'Mbps', isDone: true }
const record = { downloadSpeed: 510, downloadUnit: 'Mbps', isDone: true }

test('the first request waits for the test, and the result is reused for 12 hours from the test’s start', async () => {
  const { clock, manager, show, pages } = setUp()
  const first = manager.getSpeedData()
  await clock.advance(60_000)
  expect(await manager.getSpeedData()).toBeNull()
  show(done)
  await clock.advance(500)
  expect(await first).toEqual(record)
  expect(pages()).toEqual({ opened: 1, closed: 1 })

  await clock.advance(12 * HOUR_MS - 60_501)
  expect(await manager.getSpeedData()).toEqual(record)
  expect(pages().opened).toBe(1)
  await clock.advance(1)
  show({ ...done, speed: 300 })
  expect(await manager.getSpeedData()).toEqual({ ...record, downloadSpeed: 300 })
  expect(clock.pending()).toBe(0)
})

test('a test that fails or never finishes leaves no result and no page, and the next request tests again', async () => {
  const { clock, manager, show, pages } = setUp()
  const endless = manager.getSpeedData()
  await clock.advance(120_000)
  expect(await endless).toBeNull()
  show({ speed: 'fast' })
  expect(await manager.getSpeedData()).toBeNull()
  show(done)
  expect(await manager.getSpeedData()).toEqual(record)
  expect(pages()).toEqual({ opened: 3, closed: 3 })
  expect(clock.pending()).toBe(0)
})
