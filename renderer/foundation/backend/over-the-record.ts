/**
 * Changes to records that colleagues may have changed since the page read them. An edit applies only the member's own
 * changes to the current record. A deletion, and every call that depends on a record's state, reads the record first.
 */
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { ChangedMeanwhileError } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { cutLongText } from '../helpers/helpers.ts'
import { isMissing } from './calls.ts'
import { hashQuestion } from './hash-question.ts'
import { keepChange } from './keep-change.ts'
import type { Kept } from './keep-change.ts'

const CHANGED_ALIKE =
  'A colleague has changed the same meanwhile, so nothing was saved. Another try replaces their change'
const CHANGED_SINCE = 'A colleague has changed this meanwhile, so nothing was done. Please look at it again.'
const DELETED_SINCE = 'A colleague has deleted this meanwhile, so nothing was done.'

type Answer<T> = Promise<Result<ExtendedFetchErrors, T>>

const changedMeanwhile = (detail: string, now?: object) =>
  left(ChangedMeanwhileError.make({ detail, ...(now && { now: { ...now } }) }))

/** Each service words its 404 differently, so members get the same message for all of them. */
const tellOfDeletion = <T>(result: Result<ExtendedFetchErrors, T>): Result<ExtendedFetchErrors, T> =>
  isMissing(result) ? changedMeanwhile(DELETED_SINCE) : result

/** Quotes the colleague's texts, so that members read them before they replace them. */
const quote = (theirs: object): string =>
  Object.values(theirs)
    .filter((value) => typeof value === 'string' && value !== '')
    .map((value: string) => `“${cutLongText(value)}”`)
    .join(', ')

const isSame = (one: unknown, other: unknown): boolean => hashQuestion(one) === hashQuestion(other)

/** Removes what the member removed and appends what the member added. Colleagues' changes stay. */
function mergeList(now: readonly unknown[], begun: readonly unknown[], wanted: readonly unknown[]) {
  const isIn = (list: readonly unknown[], row: unknown) => list.some((other) => isSame(other, row))
  const kept = now.filter((row) => isIn(wanted, row) || !isIn(begun, row))
  return [...kept, ...wanted.filter((row) => !isIn(begun, row) && !isIn(kept, row))]
}

export interface Edited<Fields> {
  /** The fields as they were when the form opened. */
  begun: Fields
  /** The same fields as the member wants them. */
  wanted: Fields
}

/**
 * The member's changes, merged into the current record. `contested` holds the fields that a colleague has changed,
 * too.
 */
export function mergeEdit<Fields extends object>(now: Fields, { begun, wanted }: Edited<Fields>) {
  const changes: Partial<Fields> = {}
  const contested: Partial<Fields> = {}
  for (const name of Object.keys(wanted) as (keyof Fields & string)[]) {
    const [current, before, after] = [now[name], begun[name], wanted[name]]
    if (isSame(before, after)) continue
    if (Array.isArray(after)) {
      const others = (current ?? []) as unknown[]
      changes[name] = mergeList(others, (before ?? []) as unknown[], after) as Fields[typeof name]
      continue
    }
    if (!isSame(current, before) && !isSame(current, after)) contested[name] = current
    changes[name] = after
  }
  return { changes, contested }
}

/**
 * The member's changes that are missing from the record. A field that a colleague has changed since is not one of
 * them.
 */
function findLost<Fields extends object>(now: Fields, edited: Edited<Fields>): Partial<Fields> {
  const { changes, contested } = mergeEdit(now, edited)
  const lost = { ...changes }
  for (const name of Object.keys(lost) as (keyof Fields & string)[])
    if (name in contested || isSame(now[name], lost[name])) delete lost[name]
  return lost
}

interface Edit<Now extends Fields, Fields extends object, T> extends Edited<Fields> {
  read(): Answer<Now>
  /** Receives the current record with the member's changes applied. */
  write(record: Now, changes: Partial<Fields>): Answer<T>
  /** The screen itself shows what a colleague has written, so the error message does not quote it. */
  showsTheirs?: boolean
  /** For a write that also sends fields which a colleague may be changing at the same moment. */
  kept?: Kept
}

/**
 * Every edit goes through this function:
 *
 *   editNow({
 *     read: () => once(fetchChannelById)({ …asked, apiAsyncParam }),
 *     begun: { name: channel.name },
 *     wanted: { name: typed },
 *     write: (bodyParams) => once(updateChannel)({ …asked, bodyParams, apiAsyncParam }),
 *   })
 *
 * Sends nothing when the record cannot be read, or when a colleague has changed the same field since the form opened.
 * The latter fails with "ChangedMeanwhileError", and the form stays open with what was typed. `useBegun` keeps
 * `begun`. For a deleted record, `isOvertaken` tells the form that nothing is left to edit.
 */
export async function editNow<Now extends Fields, Fields extends object, T>({
  read,
  write,
  showsTheirs = false,
  kept,
  ...edited
}: Edit<Now, Fields, T>): Answer<T> {
  const now = tellOfDeletion(await read())
  if (isLeft(now)) return now
  const { changes, contested } = mergeEdit<Fields>(now.right, edited)
  if (Object.keys(contested).length > 0) {
    const theirs = showsTheirs ? '' : quote(contested)
    return changedMeanwhile(`${CHANGED_ALIKE}${theirs && `: ${theirs}`}.`, contested)
  }
  const save = () => write({ ...now.right, ...changes }, changes)
  if (!kept) return save()
  return keepChange(save, {
    ...kept,
    read,
    repair(record) {
      const lost = findLost<Fields>(record, edited)
      return Object.keys(lost).length > 0 ? write({ ...record, ...lost }, lost) : null
    },
  })
}

interface Act<Now, T> {
  read(): Answer<Now>
  /** Whether the record is still in the state that the member was asked about. */
  isStill(now: Now): boolean
  act(now: Now): Answer<T>
}

async function readAndAct<Now, T>({ read, isStill, act }: Act<Now, T>): Answer<T> {
  const now = await read()
  if (isLeft(now)) return now
  return isStill(now.right) ? act(now.right) : changedMeanwhile(CHANGED_SINCE)
}

/** Runs `act` only while the record is still in the state that the member was asked about. */
export const actIfStill = <Now, T>({ read, ...rest }: Act<Now, T>): Answer<T> =>
  readAndAct({ ...rest, read: async () => tellOfDeletion(await read()) })

/** Counts a deletion as successful when the record is already gone: `mutation(orGone(once(deleteChannelViewer)))`. */
export const orGone =
  <Argument>(deletion: (argument: Argument) => Answer<unknown>) =>
  async (argument: Argument): Answer<null> => {
    const result = await deletion(argument)
    return isLeft(result) && !isMissing(result) ? result : right(null)
  }

/** Deletes a record only while it is still in the state that the member was asked about. */
export const deleteIfStill = <Now>(deletion: Act<Now, unknown>): Answer<null> =>
  orGone<Act<Now, unknown>>(readAndAct)(deletion)
