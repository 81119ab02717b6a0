import { sleep, systemClock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { reportTo } from '../logging/page-logger.ts'
import type { Caller } from './calls.ts'

type Answer<T> = Promise<Result<ExtendedFetchErrors, T>>

/** By then, a colleague's hub that read the record before this change has written its old copy back. */
const LOOK_AGAIN_MS = 500
const MOST_REPAIRS = 2

/**
 * After that, a colleague may have restored the old record on purpose. The machine may also sleep between two checks.
 */
const LONGEST_CHECK_MS = 10_000

export interface Repairable {
  /** Called after a lost change was made again, so that screens reload the record. */
  onRepaired?: (() => unknown) | undefined
}

export interface Kept extends Caller, Repairable {
  /** Identifies the record. The member's next change to the same record ends the checks of this one. */
  record: string
}

interface Check<Now, T> extends Kept {
  read(): Answer<Now>
  /** Makes the change again. Returns null when it is still there. */
  repair(now: Now, made: T): Answer<unknown> | null
}

/** The member's newest change to each record, while it is being checked. */
const newestChanges = new Map<string, object>()

async function checkLater<Now, T>(
  made: T,
  { read, repair, onRepaired }: Check<Now, T>,
  isWanted: () => Promise<boolean>,
): Promise<void> {
  for (let repairs = 0; repairs < MOST_REPAIRS; repairs++) {
    await sleep(LOOK_AGAIN_MS)
    if (!(await isWanted())) return
    const now = await read()
    if (isLeft(now) || !(await isWanted())) return
    const repaired = repair(now.right, made)
    if (!repaired || isLeft(await repaired)) return
    onRepaired?.()
  }
}

/**
 * Makes a change, and checks half a second later that it is still there. The backend replaces many records as a whole
 * and without a condition, so when two hubs save at the same moment, one undoes the other's change.
 *
 * Returns the answer to the change immediately. The check runs in the background, and its failures are only logged.
 */
export async function keepChange<Now, T>(make: () => Answer<T>, check: Check<Now, T>): Answer<T> {
  const { apiAsyncParam, record } = check
  const change = {}
  newestChanges.set(record, change)
  const isNewest = () => newestChanges.get(record) === change
  const forget = () => {
    if (isNewest()) newestChanges.delete(record)
  }

  const readUserId = async () => (await APIAsyncParam.toSession(apiAsyncParam))?.user_id
  const userId = await readUserId()
  const made = await make()
  if (isLeft(made)) {
    forget()
    return made
  }
  const madeMs = systemClock.now()
  // Otherwise the hub would undo the member's next change, or continue under another member's account.
  const isWanted = async () =>
    (await readUserId()) === userId && isNewest() && systemClock.now() - madeMs < LONGEST_CHECK_MS
  checkLater(made.right, check, isWanted).catch(reportTo('[backend] / keepChange')).finally(forget)
  return made
}
