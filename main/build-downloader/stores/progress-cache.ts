/**
 * Keeps the newest progress record of every control in memory. During an install, the record's file is updated at most
 * once every five seconds.
 */
import { stat } from 'node:fs/promises'

import { makeMapCache } from '../../../shared/core/cache.ts'
import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { DMLoadErrorRecord, DMSyncErrorRecord } from '../../../shared/installers/store-errors.ts'
import type { SyncResult } from '../../files/single-file.ts'
import { partLog } from '../../frame/logs/logs.ts'
import { loadProgress, syncProgress } from './control-files.ts'
import { resolveProgressPath } from './paths.ts'

const log = partLog('progressCache')

const WRITE_SLOT_MS = 5000

/** How the record in memory and its file are related. */
interface Revision {
  /**
   * The record that was last passed to `sync` or `hardSync`. Only such a record is ever written, never one that was
   * read.
   */
  newest: ProgressRecord | null
  /** Counts these records. */
  synced: number
  /** The number of the newest record that is on disk. */
  written: number
  /**
   * Identifies the file's state when the hub last read or wrote it, to find out whether another program has changed it
   * since.
   */
  fileStamp: string | null
  hasFailed: boolean
}

interface WriteSlot {
  write: Promise<SyncResult>
  isPending: boolean
  end: AbortController
}

export interface ProgressCache {
  events: ReturnType<typeof makeMapCache<ProgressRecord | null>>['events']
  errorEvents: BaseAppEvent<{ loadError: { controlId: string; error: DMLoadErrorRecord } }>
  /** By control id: the error of the last attempt to read the progress file. */
  lastLoadErrorMap: Map<string, DMLoadErrorRecord>
  load(control: Control): Promise<ProgressRecord | null>
  /** Returns what is in memory. The file is checked in the background, in case another program has changed it. */
  loadImmediate(control: Control): ProgressRecord | null
  loadAdditionalData(control: Control): Promise<Record<string, string> | null>
  /** Announces the record. Writes it at once or, if the last write was less than five seconds ago, after that time. */
  sync(control: Control, progress: ProgressRecord): Promise<SyncResult>
  /** Announces the record and resolves once it is on disk. */
  hardSync(control: Control, progress: ProgressRecord): Promise<SyncResult>
  clear(control: Pick<Control, 'controlId'>): void
  /**
   * Writes what is still waiting at once, and nothing afterwards. Await this before the control's files are removed or
   * moved, because a late write would create them again.
   */
  endWrites(control: Control): Promise<void>
}

export function makeProgressCache({ clock = systemClock }: { clock?: Clock } = {}): ProgressCache {
  const cache = makeMapCache<ProgressRecord | null>({ clock })
  const errorEvents: ProgressCache['errorEvents'] = new BaseAppEvent()
  const lastLoadErrorMap: ProgressCache['lastLoadErrorMap'] = new Map()
  const revisions = new Map<string, Revision>()
  const slots = new Map<string, WriteSlot>()
  const retries = new Map<string, Unsubscribe>()

  function revisionOf(controlId: string): Revision {
    const known = revisions.get(controlId)
    if (known) return known
    const revision = { newest: null, synced: 0, written: 0, fileStamp: null, hasFailed: false }
    revisions.set(controlId, revision)
    return revision
  }

  function isBehind({ controlId }: Control): boolean {
    const { synced, written } = revisionOf(controlId)
    return synced !== written
  }

  /** Also null if the file has not changed, or if a newer record came while it was being read. */
  async function read(control: Control): Promise<ProgressRecord | null> {
    const { controlId } = control
    const revision = revisionOf(controlId)
    const { synced } = revision
    const fileStamp = await stampOf(control)
    if (fileStamp && fileStamp === revision.fileStamp && cache.getImmediate(controlId)) return null
    const { value, error } = await loadProgress(control)
    if (revisions.get(controlId) !== revision || revision.synced !== synced) return null
    if (error) {
      lastLoadErrorMap.set(controlId, error)
      errorEvents.emit('loadError', { controlId, error })
    } else {
      lastLoadErrorMap.delete(controlId)
      revision.fileStamp = fileStamp
    }
    return value
  }

  async function write(control: Control): Promise<SyncResult> {
    const revision = revisionOf(control.controlId)
    const { newest, synced } = revision
    if (!newest) return { value: null, error: null }
    const result = await syncProgress(control, newest)
    const { error } = result
    // Logged only once, because an install saves many times a second and a full disk refuses it each time.
    if (error && !revision.hasFailed) logFailure(control, error)
    revision.hasFailed = error !== null
    if (!error) {
      revision.written = Math.max(revision.written, synced)
      revision.fileStamp = await stampOf(control)
    }
    return result
  }

  function openSlot(control: Control): Promise<SyncResult> {
    const slot: WriteSlot = { write: write(control), isPending: false, end: new AbortController() }
    slots.set(control.controlId, slot)
    void slot.write.then(async ({ error }) => {
      if (!error) await sleep(WRITE_SLOT_MS, clock, slot.end.signal)
      if (slot.end.signal.aborted) return
      slots.delete(control.controlId)
      // `hardSync` may have written the record in the meantime.
      if (!isBehind(control)) return
      if (slot.isPending) void openSlot(control)
      else if (error) retryLater(control)
    })
    return slot.write
  }

  /** For the last record of an install, after which no further one triggers a write. */
  function retryLater(control: Control): void {
    const { controlId } = control
    retries.get(controlId)?.()
    const retry = () => {
      if (!slots.has(controlId) && isBehind(control)) void openSlot(control)
    }
    retries.set(controlId, clock.after(WRITE_SLOT_MS, retry))
  }

  function keep({ controlId }: Control, progress: ProgressRecord): void {
    const revision = revisionOf(controlId)
    revision.newest = progress
    revision.synced += 1
    cache.set(controlId, progress)
  }

  const load = async (control: Control) =>
    (await cache.get(control.controlId, () => read(control))) ?? cache.getImmediate(control.controlId)

  return {
    events: cache.events,
    errorEvents,
    lastLoadErrorMap,
    load,
    loadImmediate(control) {
      if (!isBehind(control)) void cache.fetch(control.controlId, () => read(control))
      return cache.getImmediate(control.controlId)
    },
    loadAdditionalData: async (control) => (await load(control))?.additionalExternalData ?? null,
    sync(control, progress) {
      keep(control, progress)
      const slot = slots.get(control.controlId)
      if (!slot) return openSlot(control)
      slot.isPending = true
      return slot.write
    },
    hardSync(control, progress) {
      keep(control, progress)
      return write(control)
    },
    clear({ controlId }) {
      revisions.delete(controlId)
      lastLoadErrorMap.delete(controlId)
      cache.delete(controlId)
    },
    async endWrites(control) {
      const slot = slots.get(control.controlId)
      slots.delete(control.controlId)
      retries.get(control.controlId)?.()
      slot?.end.abort()
      await slot?.write
      if (slot?.isPending && isBehind(control)) await write(control)
    },
  }
}

function logFailure({ controlId }: Control, error: DMSyncErrorRecord): void {
  log.error('sync', { controlId, error })
}

async function stampOf(control: Control): Promise<string | null> {
  try {
    const { mtimeMs, ctimeMs, size, ino } = await stat(resolveProgressPath(control))
    return [mtimeMs, ctimeMs, size, ino].join(' ')
  } catch {
    return null
  }
}
