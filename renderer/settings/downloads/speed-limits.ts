/** The speed limit for downloads of plain builds, as the member enters it and as it is stored. */
import {
  BANDWIDTH_LIMIT_NOT_SET,
  BANDWIDTH_LIMIT_SET_VALUE,
  LimitUnitValues,
} from '../../../shared/frame/settings.ts'
import type { BandwidthSetting } from '../../../shared/frame/settings.ts'
import { changeAppSetting } from '../../foundation/state/state.ts'
import { limitDownloadSpeed } from '../../installation-orchestration/installation-orchestration.ts'

export type LimitUnit = keyof typeof LimitUnitValues

export interface Limit {
  /** 0 if nothing is entered. */
  amount: number
  unit: LimitUnit
}

export const NO_LIMIT: BandwidthSetting = { type: BANDWIDTH_LIMIT_NOT_SET }
export const NOTHING_ENTERED: Limit = { amount: 0, unit: 'KB/s' }

const SMALLEST_KB = 1000

export const inKilobytes = ({ amount, unit }: Limit): number => amount * LimitUnitValues[unit]

export const isTooSmall = (limit: Limit): boolean => inKilobytes(limit) < SMALLEST_KB

/** Null without a limit. */
export const readLimit = (speed: BandwidthSetting | null): Limit | null =>
  speed?.type === BANDWIDTH_LIMIT_SET_VALUE ? { amount: speed.limitFromInput, unit: speed.limitUnit } : null

export const toSetting = (limit: Limit = NOTHING_ENTERED): BandwidthSetting => ({
  type: BANDWIDTH_LIMIT_SET_VALUE,
  limitFromInput: limit.amount,
  limitUnit: limit.unit,
  computedLimitValueInKB: inKilobytes(limit),
})

/** Switches the limit off again if the member has left it without a valid number. */
export async function dropUnfinishedLimit(): Promise<void> {
  let isUnfinished = false
  // The last change may still be on its way to the settings, so decide with the stored value.
  const isSaved = await changeAppSetting(({ speedSetting }) => {
    const limit = readLimit(speedSetting)
    isUnfinished = limit !== null && isTooSmall(limit)
    return isUnfinished ? { speedSetting: NO_LIMIT } : null
  })
  if (isUnfinished && isSaved) await limitDownloadSpeed(0)
}
