import { useEffect, useState } from 'react'

import { dayjs } from './dayjs.ts'
import type { DateInput } from './dayjs.ts'
import { splitSeconds } from './durations.ts'

const TICK_MS = 1000

type Remaining = ReturnType<typeof splitSeconds>

/** The time left until the target, updated every second. `countdown` is missing before the first tick. */
export function useCountdown(target: DateInput): { countdown?: Remaining; isFinished: boolean } {
  const targetMs = target ? dayjs(target).valueOf() : null
  const [tick, setTick] = useState<{ targetMs: number; nowMs: number } | null>(null)

  useEffect(() => {
    if (targetMs === null) return
    const timer = setInterval(() => {
      const nowMs = Date.now()
      setTick({ targetMs, nowMs })
      if (nowMs >= targetMs) clearInterval(timer)
    }, TICK_MS)
    return () => clearInterval(timer)
  }, [targetMs])

  if (targetMs === null || tick?.targetMs !== targetMs) return { isFinished: false }
  const leftMs = Math.max(0, targetMs - tick.nowMs)
  return { countdown: splitSeconds(leftMs / 1000), isFinished: leftMs === 0 }
}
