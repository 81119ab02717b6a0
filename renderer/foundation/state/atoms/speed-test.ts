import { atom, useAtomValue, useSetAtom } from 'jotai'
import { useEffect } from 'react'

import type { SpeedData } from '../../../../shared/frame/speed-test.ts'
import { convertToBps } from '../../helpers/helpers.ts'
import { SpeedTestRendererProxy } from '../../proxies/frame.ts'

const speedAtom = atom<SpeedData | null>(null)

/** The first question of a run waits for the measurement, so the page asks once, when its routes appear. */
export function useSpeedTestInit(): void {
  const setSpeed = useSetAtom(speedAtom)
  useEffect(() => {
    SpeedTestRendererProxy.bridge.getSpeedData(null).then(setSpeed, console.error)
  }, [setSpeed])
}

/** The speed is 0 until it has been measured. */
export function useSpeedTest() {
  const speedData = useAtomValue(speedAtom)
  const downloadSpeedInBps = speedData ? convertToBps(speedData.downloadSpeed, speedData.downloadUnit) : 0
  return { speedData, downloadSpeedInBps }
}
