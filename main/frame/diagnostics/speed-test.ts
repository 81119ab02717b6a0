/** Measures how fast the member downloads, with a public page that does so in a hidden window. */
import { buildSettings } from '../../../shared/build-settings.ts'
import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { boolean, number, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { SpeedTestChannels } from '../../../shared/frame/speed-test.ts'
import type { SpeedData } from '../../../shared/frame/speed-test.ts'
import type { HiddenPage, Shell } from '../../shell/shell.ts'
import type { Feature } from '../hub.ts'
import { fileLoggerMain } from '../logs/logs.ts'

const FRESH_MS = 12 * 60 * 60 * 1000
const LOOK_PAUSE_MS = 500
/** A page that never finishes must not go on loading in the background. */
const PATIENCE_MS = 2 * 60 * 1000

const FiguresCodec = record({ speed: number, unit: text, isDone: boolean })
type Figures = TypeOf<typeof FiguresCodec>

/** Runs in the speed-test page. Both figures are marked once they are final. */
const READ_FIGURES = `(() => {
  const find = (id) => document.getElementById(id)
  const hasSucceeded = (id) => !!find(id)?.classList.contains('succeeded')
  return {
    speed: Number.parseFloat(find('speed-value')?.textContent ?? '') || 0,
    unit: find('speed-units')?.textContent?.trim() || 'Mbps',
    isDone: hasSucceeded('speed-value') && hasSucceeded('upload-value'),
  }
})()`

export interface SpeedTestManager {
  runTest(): Promise<void>
  /** Null after a failed test, and while the first one runs for somebody else. */
  getSpeedData(): Promise<SpeedData | null>
}

interface SpeedTestOptions {
  /** Empty in a build that measures nothing. */
  address: string
  clock: Clock
  openHiddenPage: Shell['openHiddenPage']
}

async function readFinalFigures(page: HiddenPage, clock: Clock, signal: AbortSignal): Promise<Figures> {
  while (!signal.aborted) {
    const figures = await page.evaluate(READ_FIGURES)
    if (!FiguresCodec.is(figures)) throw new Error('The speed-test page has no figures')
    if (figures.isDone) return figures
    await sleep(LOOK_PAUSE_MS, clock, signal)
  }
  throw new Error('The speed test has ended')
}

export function makeSpeedTestManager({ address, clock, openHiddenPage }: SpeedTestOptions): SpeedTestManager {
  let cachedSpeedData: SpeedData | null = null
  let lastTestTime = 0
  let isRunning = false

  async function measure(): Promise<SpeedData> {
    const end = new AbortController()
    const { signal } = end
    const opening = openHiddenPage(address)
    const timeOut = sleep(PATIENCE_MS, clock, signal).then(() => {
      throw new Error('The speed test took too long')
    })
    try {
      const reading = opening.then((page) => readFinalFigures(page, clock, signal))
      const { speed, unit } = await Promise.race([reading, timeOut])
      return { downloadSpeed: speed, downloadUnit: unit, isDone: true }
    } finally {
      end.abort()
      opening.then((page) => page.close()).catch(() => {})
    }
  }

  async function runTest(): Promise<void> {
    const startedAt = clock.now()
    const isFresh = cachedSpeedData !== null && startedAt - lastTestTime < FRESH_MS
    if (isRunning || isFresh || address === '') return
    isRunning = true
    try {
      cachedSpeedData = await measure()
      lastTestTime = startedAt
      fileLoggerMain({ scope: '[SpeedTest]', message: cachedSpeedData })
    } catch (error) {
      cachedSpeedData = null
      fileLoggerMain({ scope: '[SpeedTest]', type: 'error', message: { error } })
    } finally {
      isRunning = false
    }
  }

  return {
    runTest,
    async getSpeedData() {
      await runTest()
      return cachedSpeedData
    },
  }
}

export const speedTestFeature: Feature = {
  name: 'speed test',
  channels: [SpeedTestChannels],
  start({ bridge, machine: { clock }, shell }) {
    const { address } = buildSettings.speedTest
    const manager = makeSpeedTestManager({ address, clock, openHiddenPage: shell.openHiddenPage })
    bridge.bindEndpoints(SpeedTestChannels, { speedtestChannel: manager.getSpeedData })
  },
}
