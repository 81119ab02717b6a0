import { resolve } from 'node:path'
import type { Unsubscribe } from '../../../shared/core/events.ts'

type OnSecondInstance = (args: string[]) => void

const holders = new Map<string, OnSecondInstance>()

/**
 * Allows one hub for each user-data folder in this process. A second one hands its arguments to the first and gets
 * null.
 */
export function takeInstanceLockInProcess(
  userData: string,
  args: readonly string[],
  onSecondInstance: OnSecondInstance,
): Unsubscribe | null {
  const folder = resolve(userData)
  const holder = holders.get(folder)
  if (holder) {
    queueMicrotask(() => holder([...args]))
    return null
  }
  holders.set(folder, onSecondInstance)
  return () => {
    if (holders.get(folder) === onSecondInstance) holders.delete(folder)
  }
}
