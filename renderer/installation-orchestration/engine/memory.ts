/**
 * What the page remembers of each control, and a reload forgets. No build is lost with it: what is left to do stands in
 * the references.
 */
import { useSyncExternalStore } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { Removed, Uninstall } from './removals.ts'

interface ControlMemory {
  /** The folder of a build that is being handed to an installer, which does not know it yet. */
  comingTo: string
  /** As long as it goes on, nobody may begin to use the build. */
  removal: Promise<Removed> | null
  /**
   * The build is to go, but lies on a drive that is not connected. Nothing waits for it: the drive may never come back,
   * and the member can have the build again.
   */
  isOutOfReach: boolean
  /** Has not removed the build at once, so its end is still to be told. */
  lateUninstall: Uninstall | null
  /** The engine tries again every ten seconds, and tells support once. */
  isFailureTold: boolean
  /** Only the member goes on with it. */
  isPausedByMember: boolean
  /** The studio gives out its files no more, as far as the hub can tell. The next build need not wait for it. */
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

/** They are taken, though no installer knows them yet. */
export const listComingFolders = (): string[] =>
  [...controls.values()].flatMap(({ comingTo }) => comingTo || [])

export const onReachChange = (tell: () => void): Unsubscribe => events.subscribe('reach', tell)

export const useIsOutOfReach = (controlId: string): boolean =>
  useSyncExternalStore(onReachChange, () => recall(controlId).isOutOfReach)
