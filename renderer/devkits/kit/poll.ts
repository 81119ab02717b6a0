/** Asks the same question repeatedly while something listens for the answer. */
import { replaceEqualDeep } from '@tanstack/react-query'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { anything } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec } from '../../../shared/core/errors.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isLeft, left } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'

export type PollAnswer<Data> = Result<ErrorRecord, Data>

/** The request was rejected, or answered with null because the tools are missing. */
const QuestionFailed = makeSerializableErrorCodec('QuestionFailed', anything)

/** The main process answers null if the platform's tools are missing. */
export const orFailure = <Data>(answer: PollAnswer<Data> | null): PollAnswer<Data> =>
  answer ?? left(QuestionFailed.make('The tools are not available'))

export interface PollState<Data> {
  /** The last successful answer. */
  readonly data?: Data
  /** Why the last request has failed. `data` stays. */
  readonly failure?: ErrorRecord
}

export interface WatchOptions {
  /** Asks only at the start, unless others poll. */
  once?: boolean
}

export interface Poll<Data> {
  getState(): PollState<Data>
  /** Asks at once, and repeats the question as long as there is a listener without `once`. */
  watch(tell: () => void, options?: WatchOptions): Unsubscribe
  /**
   * Resolves with an answer that was requested after this call. Only one request runs at a time, and all callers share
   * the one that waits for it.
   */
  refresh(): Promise<PollState<Data>>
}

interface PollOptions<Data> {
  /** `known` is the last successful answer. */
  read(known: Data | undefined): Promise<PollAnswer<Data>>
  /** The time between an answer and the next request. Undefined if `follow` reports every change. */
  everyMs?: number | undefined
  /** Calls `tell` whenever the answer may have changed. */
  follow?: ((tell: () => void) => Unsubscribe) | undefined
  clock?: Clock
}

export function makePoll<Data>({
  read,
  everyMs,
  follow,
  clock = systemClock,
}: PollOptions<Data>): Poll<Data> {
  const listeners = new Set<() => void>()
  /** The number of listeners for which the question is repeated. */
  let pollers = 0
  let state: PollState<Data> = {}
  let asking: Promise<PollState<Data>> | null = null
  let waiting: Promise<PollState<Data>> | null = null
  let stopTimer: Unsubscribe = () => {}
  let stopFollowing: Unsubscribe | undefined

  function setState(next: PollState<Data>): void {
    // An equal answer does not notify the listeners.
    const kept = replaceEqualDeep(state, next)
    if (kept === state) return
    state = kept
    for (const tell of listeners) tell()
  }

  async function ask(): Promise<PollState<Data>> {
    stopTimer()
    const answer = await read(state.data).catch((thrown: unknown) =>
      left(QuestionFailed.make(String(thrown))),
    )
    asking = null
    const { data } = state
    if (!isLeft(answer)) setState({ data: answer.right })
    else setState({ ...(data !== undefined && { data }), failure: answer.left })
    if (pollers > 0 && everyMs !== undefined) stopTimer = clock.after(everyMs, () => void refresh())
    return state
  }

  function refresh(): Promise<PollState<Data>> {
    if (!asking) return (asking = ask())
    waiting ??= asking.then(() => {
      waiting = null
      return refresh()
    })
    return waiting
  }

  return {
    getState: () => state,
    refresh,
    watch(tell, { once = false } = {}) {
      const isFirst = pollers === 0
      listeners.add(tell)
      if (!once) pollers += 1
      if (listeners.size === 1) stopFollowing = follow?.(() => void refresh())
      // A request that is already running may miss changes from before `follow`.
      if (isFirst && (!asking || follow)) void refresh()
      return () => {
        listeners.delete(tell)
        if (!once) pollers -= 1
        if (pollers === 0) stopTimer()
        if (listeners.size === 0) stopFollowing?.()
      }
    },
  }
}
