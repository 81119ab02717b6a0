/**
 * What the page remembers of each control until it reloads. No build is lost with it, since unfinished work is
 * recorded in the references.
 */
import { useSyncExternalStore } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { Removed, Uninstall } from './removals.ts'

interface ControlMemory {
  /**
   * The folder of a build that is being handed to an installer. Until it has accepted the build, no installer knows
   * the folder.
   */
  comingTo: string
  /** The running removal. Until it has ended, the build cannot be used again. */
  removal: Promise<Removed> | null
  /**
   * The build has to be removed, but its drive is not connected. Nothing waits for it, since the drive may never
   * return, and the member can install the build again.
   */
  isOutOfReach: boolean
  /** The uninstall that could not remove the build at once. Its end is reported later. */
  lateUninstall: Uninstall | null
  /** Support was told that the removal fails. The engine retries every ten seconds, but reports the failure once. */
  isFailureTold: boolean
  /** Only the member can resume the install. */
  isPausedByMember: boolean
  /** The studio refuses the files of this build. The next update can replace it at once. */
  isRefused: boolean
}

const NOTHING: Readonly<ControlMemory> = {
  comingTo: '',
  removal: null,
  isOutOfReach: false,
  lateUninstall: null,
  isFailureTold: false,
  isPausedByMember: false,
  isRefused: false,
}

const controls = new Map<string, Readonly<ControlMemory>>()
const events = new BaseAppEvent<{ reach: null }>()

export const recall = (controlId: string): Readonly<ControlMemory> => controls.get(controlId) ?? NOTHING

export function remember(controlId: string, change: Partial<ControlMemory>): void {
  const before = recall(controlId)
  const next = { ...before, ...change }
  const isNothing = Object.entries(NOTHING).every(
    ([name, value]) => next[name as keyof ControlMemory] === value,
  )
  if (isNothing) controls.delete(controlId)
  else controls.set(controlId, next)
  if (next.isOutOfReach !== before.isOutOfReach) events.emit('reach', null)
}

/** Called when the install resumes, whether the member or the hub resumed it. */
export const forgetPause = (controlId: string): void =>
  remember(controlId, { isPausedByMember: false, isRefused: false })

/** Folders that are reserved although no installer knows them yet. */
export const listComingFolders = (): string[] =>
  [...controls.values()].flatMap(({ comingTo }) => comingTo || [])

export const onReachChange = (tell: () => void): Unsubscribe => events.subscribe('reach', tell)

export const useIsOutOfReach = (controlId: string): boolean =>
  useSyncExternalStore(onReachChange, () => recall(controlId).isOutOfReach)
