import { useEffectEvent, useLayoutEffect, useRef } from 'react'

import type { Asking } from './fetch-state.ts'
import { hashQuestion } from './hash-question.ts'

type Again = Pick<Asking<never>, 'keepsData'>

/**
 * Asks when the component appears, and again whenever the key or the asker changes. A page that comes back after a lost
 * network asks again, too. Meanwhile it shows what it has, and so loses nothing that the member has opened or typed.
 */
export function useAsking(key: string, ask: (again: Again) => unknown, asker?: unknown): void {
  const asked = useRef<string | null>(null)
  const begin = useEffectEvent(() => {
    const again = asked.current === key ? { keepsData: true } : {}
    asked.current = key
    ask(again)
  })
  // Before the first picture, which would otherwise show a list that is neither loading nor filled.
  useLayoutEffect(() => begin(), [asker, key])
}

/**
 * Reads what belongs to a question. Null asks nothing yet:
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
