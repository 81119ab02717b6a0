/**
 * The folders from which devkits are being served: they wait for one, go to one, or run there. Each kind of devkit tells
 * its own, and the rules read them at every decision:
 *
 *   useEffect(() => tellConsoleActivity('ps5', commands.map(({ appDirectory }) => appDirectory)), [commands])
 */
import { useSyncExternalStore } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'

const events = new BaseAppEvent<{ change: null }>()
const foldersOf = new Map<string, readonly string[]>()

/** What the devkits of one kind are busy with from now on. */
export function tellConsoleActivity(kind: string, folders: readonly string[]): void {
  foldersOf.set(kind, folders)
  events.emit('change', null)
}

export const isOnConsole = (folder: string): boolean =>
  [...foldersOf.values()].some((folders) => folders.includes(folder))

const follow = (tell: () => void) => events.subscribe('change', tell)

export const useIsOnConsole = (folder: string): boolean =>
  useSyncExternalStore(follow, () => isOnConsole(folder))
