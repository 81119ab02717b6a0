import { useEffectEvent, useLayoutEffect, useRef } from 'react'

import type { Asking } from './fetch-state.ts'
import { hashQuestion } from './hash-question.ts'

type Again = Pick<Asking<never>, 'keepsData'>

/**
 * Calls `ask` when the component mounts, when the key or the asker changes, and when the page returns after a network
 * outage. After an outage, the old data stays visible meanwhile, so that members keep what is open or typed.
 */
export function useAsking(key: string, ask: (again: Again) => unknown, asker?: unknown): void {
  const asked = useRef<string | null>(null)
  const begin = useEffectEvent(() => {
    const again = asked.current === key ? { keepsData: true } : {}
    asked.current = key
    ask(again)
  })
  // Before the first paint, which would otherwise show a list that is neither loading nor filled.
  useLayoutEffect(() => begin(), [asker, key])
}

/**
 * Reads the answer to a question. Null sends nothing yet:
 *
 *   const game = useAnswer(useGame(), gameId && { namespace, gameId })
 */
export function useAnswer<Params, Read extends { fetchData(params: Params, again: Again): unknown }>(
  read: Read,
  question: Params | null | '' | undefined,
): Read {
  const { fetchData } = read
  const ask = (again: Again) => question && void fetchData(question, again)
  useAsking(hashQuestion(question), ask, fetchData)
  return read
}
