/**
 * Regularly retries moves that could not be finished, for example old builds that are still to be removed after an
 * update. Continues after a restart of the hub.
 */
import { repeat } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import { controlReferenceProxy } from '../../foundation/proxies/proxies.ts'
import { isUnfinished } from '../installed/build-state.ts'
import { askBuildState } from './installers.ts'
import { recall, remember } from './memory.ts'
import { finishMove } from './moves.ts'
import { NOBODY } from './references.ts'
import type { RemovalReports } from './removal-reports.ts'
import type { MoveEnd } from './removals.ts'
import { logStep, reportCheck } from './reports.ts'

export const CHECK_MS = 10_000

interface Options {
  clock: Clock
  reports: RemovalReports
  /** Resolves when the records have been cleaned up. */
  tidy: Promise<unknown>
  /** Called when an update has failed and the previous build is used again. */
  tellFailedUpdate(controlReference: ControlReference): void
}

export function keepFinishingMoves({ clock, reports, tidy, tellFailedUpdate }: Options): Unsubscribe {
  async function finishAll(): Promise<void> {
    await tidy
    const references = await controlReferenceProxy.getAll()
    const unfinished = references.filter(({ old }) => old.controlId !== null)
    // One failure must not stop the others.
    for (const controlReference of unfinished) await finish(controlReference).catch(reportCheck)
  }

  async function finish(controlReference: ControlReference): Promise<void> {
    const { id, controlId } = controlReference
    const end = await finishMove(id)
    if (end.is === 'later') return
    if (controlId === NOBODY) return end.is === 'failed' ? undefined : reportLateEnd(end)
    if (end.is === 'failed') return reports.reportLeftover(end)
    const isDone = end.is === 'done'
    const info = `${controlId} Updated${isDone ? '' : ' with back to previous state'}`
    logStep('Check build usability / update', { info })
    // If the previous build was never complete, this was a first install and not an update.
    if (!isDone && !isUnfinished(await askBuildState(end.controlId))) tellFailedUpdate(controlReference)
  }

  /** A removal that has succeeded at once was already reported by the uninstall. */
  async function reportLateEnd(end: MoveEnd): Promise<void> {
    const { lateUninstall } = recall(end.controlId)
    remember(end.controlId, { lateUninstall: null })
    if (lateUninstall) await reports.reportUninstall(lateUninstall, [end])
  }
  return repeat(clock, CHECK_MS, () => finishAll().catch(reportCheck))
}
