/**
 * Colleagues change what a page remembers. An edit lays what the member has changed over the record as it is now; a
 * deletion, and every call whose effect rests on a record, reads it right before.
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

/** The backend's word for what is gone differs from service to service. */
const tellOfDeletion = <T>(result: Result<ExtendedFetchErrors, T>): Result<ExtendedFetchErrors, T> =>
  isMissing(result) ? changedMeanwhile(DELETED_SINCE) : result

/** Shows the colleague's texts, so that members read them before they replace them. */
const quote = (theirs: object): string =>
  Object.values(theirs)
    .filter((value) => typeof value === 'string' && value !== '')
    .map((value: string) => `“${cutLongText(value)}”`)
    .join(', ')

const isSame = (one: unknown, other: unknown): boolean => hashQuestion(one) === hashQuestion(other)

/** Removes what the member has removed and appends what they have added. Changes by colleagues stay. */
function mergeList(now: readonly unknown[], begun: readonly unknown[], wanted: readonly unknown[]) {
  const isIn = (list: readonly unknown[], row: unknown) => list.some((other) => isSame(other, row))
  const kept = now.filter((row) => isIn(wanted, row) || !isIn(begun, row))
  return [...kept, ...wanted.filter((row) => !isIn(begun, row) && !isIn(kept, row))]
}

export interface Edited<Fields> {
  /** The fields as the form opened with them. */
  begun: Fields
  /** The same fields as the member wants them. */
  wanted: Fields
}

/** The member's changes as they have to be saved now. `contested` are fields that a colleague has changed, too. */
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

/** The member's changes that are no longer in the record. A field that somebody has changed since is theirs. */
function findLost<Fields extends object>(now: Fields, edited: Edited<Fields>): Partial<Fields> {
  const { changes, contested } = mergeEdit(now, edited)
  const lost = { ...changes }
  for (const name of Object.keys(lost) as (keyof Fields & string)[])
    if (name in contested || isSame(now[name], lost[name])) delete lost[name]
  return lost
}

interface Edit<Now extends Fields, Fields extends object, T> extends Edited<Fields> {
  read(): Answer<Now>
  /** Gets the record as it is now, with the member's changes laid over it. */
  write(record: Now, changes: Partial<Fields>): Answer<T>
  /** The screen shows by itself what a colleague has written. */
  showsTheirs?: boolean
  /** For a write that sends fields along which a colleague may be changing at the same moment. */
  kept?: Kept
}

/**
 * The way of every edit:
 *
 *   editNow({
 *     read: () => once(fetchChannelById)({ …asked, apiAsyncParam }),
 *     begun: { name: channel.name },
 *     wanted: { name: typed },
 *     write: (bodyParams) => once(updateChannel)({ …asked, bodyParams, apiAsyncParam }),
 *   })
 *
 * Nothing is sent when the record cannot be read, nor when somebody else has changed the same field meanwhile: then
 * it fails with "ChangedMeanwhileError", and the form stays open with what was typed. `useBegun` keeps `begun`.
 * Of a record that is gone there is nothing left to edit: `isOvertaken`.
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
  /** Whether the record still is what the member was asked about. */
  isStill(now: Now): boolean
  act(now: Now): Answer<T>
}

async function readAndAct<Now, T>({ read, isStill, act }: Act<Now, T>): Answer<T> {
  const now = await read()
  if (isLeft(now)) return now
  return isStill(now.right) ? act(now.right) : changedMeanwhile(CHANGED_SINCE)
}

/** Does what rests on a record only while that record is what the question has named. */
export const actIfStill = <Now, T>({ read, ...rest }: Act<Now, T>): Answer<T> =>
  readAndAct({ ...rest, read: async () => tellOfDeletion(await read()) })

/** A deletion has succeeded when the record is gone, whoever deleted it: `mutation(orGone(once(deleteChannelViewer)))`. */
export const orGone =
  <Argument>(deletion: (argument: Argument) => Answer<unknown>) =>
  async (argument: Argument): Answer<null> => {
    const result = await deletion(argument)
    return isLeft(result) && !isMissing(result) ? result : right(null)
  }

/** Deletes a record only while it is what the question has named. */
export const deleteIfStill = <Now>(deletion: Act<Now, unknown>): Answer<null> =>
  orGone<Act<Now, unknown>>(readAndAct)(deletion)
