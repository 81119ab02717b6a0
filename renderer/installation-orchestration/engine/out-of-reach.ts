/**
 * Builds that are to go, but lie on a drive that is not connected. Their files go when it comes back. Until then nothing
 * waits for them: the drive may never come back, and the member can have the build anew.
 */
import { useSyncExternalStore } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'

const events = new BaseAppEvent<{ change: null }>()
const controlIds = new Set<string>()

export function noteReach(controlId: string, isReached: boolean): void {
  if (controlIds.has(controlId) !== isReached) return
  if (isReached) controlIds.delete(controlId)
  else controlIds.add(controlId)
  events.emit('change', null)
}

export const isOutOfReach = (controlId: string): boolean => controlIds.has(controlId)

export const onReachChange = (tell: () => void): Unsubscribe => events.subscribe('change', tell)

export const useIsOutOfReach = (controlId: string): boolean =>
  useSyncExternalStore(onReachChange, () => isOutOfReach(controlId))
