import { useEffect, useEffectEvent, useState } from 'react'

import type { Device } from '../../../shared/api/devices/records.ts'
import { waitAtMost } from '../../../shared/core/clock.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDeviceList } from '../../page-shell/data/devices.ts'
import { findDevkitOf } from '../playstation/devkits.ts'
import type { ConsoleDevkit, ConsoleDevkits } from '../playstation/devkits.ts'
import { addMissing } from '../ps5/add-missing.ts'
import { usePS5Devkits, usePS5Tools } from '../ps5/devkits.ts'

/** The tool may take minutes to add a devkit that is off. */
const PATIENCE_MS = 10_000

/**
 * Adds all devices of the studio to this machine, since its tools know only the state of devkits that were added there.
 * Returns false until this is done, has failed or takes too long.
 */
function useAddedDevices(devkits: ConsoleDevkits, platformId: number): boolean {
  const { data, error } = useDeviceList({ namespace: useMember().namespace, platformType: platformId })
  const [hasAdded, setHasAdded] = useState(false)
  const isListed = devkits.list !== undefined
  const addAll = useEffectEvent((devices: readonly Device[]) => addMissing(devkits, devices))
  useEffect(() => {
    if (!data || !isListed) return
    const adding = addAll(data).catch(reportTo('[devkits] / add'))
    void waitAtMost(PATIENCE_MS, adding).then(() => setHasAdded(true))
  }, [data, isListed])
  return hasAdded || Boolean(error)
}

/** Returns undefined while the tools are still being asked, and null for a devkit that they cannot reach. */
export type FindDevkit = (device: Device) => ConsoleDevkit | null | undefined

export function useFindDevkit(platformId: number): FindDevkit {
  const devkits = usePS5Devkits()
  const areAdded = useAddedDevices(devkits, platformId)
  const hasTools = usePS5Tools().phase !== 'missing'
  const isAsking = devkits.list ? !areAdded : hasTools && !devkits.failure
  return (device) => findDevkitOf(device, devkits) ?? (isAsking ? undefined : null)
}
