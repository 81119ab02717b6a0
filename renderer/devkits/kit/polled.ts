import { useAtomValue } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback, useSyncExternalStore } from 'react'

import type { Unsubscribe } from '../../../shared/core/events.ts'
import { useWindowState } from '../../foundation/state/state.ts'
import { makePoll } from './poll.ts'
import type { PollAnswer, Poll, PollState, WatchOptions } from './poll.ts'

export interface Polled<Data> extends PollState<Data> {
  refresh(): Promise<PollState<Data>>
}

interface PolledOptions<Question, Data> {
  /** `known` is the last successful answer. */
  read(question: Question, known: Data | undefined): Promise<PollAnswer<Data>>
  /** Undefined if `follow` reports every change. */
  everyMs?: number
  /** Calls `tell` whenever the answers may have changed. */
  follow?(tell: () => void): Unsubscribe
}

const nothing: PollState<never> = {}
const leaveAtOnce = () => () => {}

/**
 * Polls the vendors' tools once for all screens:
 *
 *   const useTitles = polled({ everyMs: 5000, read: (host: string) => listTitles(host) })
 *
 *   const { data, failure, refresh } = useTitles(isOn ? host : null)
 *
 * Each question is polled while a screen uses it and the window is visible. Null means that nothing is polled. With
 * `{ once: true }`, the question is asked only when the screen appears.
 */
export function polled<Question extends string | true, Data>({
  read,
  ...options
}: PolledOptions<Question, Data>) {
  const pollsAtom = atomWithLazy(() => new Map<Question, Poll<Data>>())

  function findPoll(polls: Map<Question, Poll<Data>>, question: Question): Poll<Data> {
    const poll = polls.get(question) ?? makePoll({ ...options, read: (known) => read(question, known) })
    polls.set(question, poll)
    return poll
  }

  return function usePolled(question: Question | null, { once = false }: WatchOptions = {}): Polled<Data> {
    const polls = useAtomValue(pollsAtom)
    const isSeen = !useWindowState().isMinimized
    const poll = question === null ? null : findPoll(polls, question)
    const watch = useCallback(
      (tell: () => void) => (poll && isSeen ? poll.watch(tell, { once }) : leaveAtOnce()),
      [poll, isSeen, once],
    )
    const state = useSyncExternalStore<PollState<Data>>(watch, () => poll?.getState() ?? nothing)
    const refresh = useCallback(async () => poll?.refresh() ?? nothing, [poll])
    return { ...state, refresh }
  }
}
