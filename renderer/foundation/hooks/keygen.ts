import { useCallback, useState } from 'react'

import { useDidUpdate } from './state-hooks.ts'

/** Unique texts: one random id for the sequence, a dash and a counter. */
export function* Keygen(): Generator<string, never> {
  const uuid = crypto.randomUUID()
  for (let count = 0; ; count = (count + 1) % Number.MAX_SAFE_INTEGER) yield `${uuid}-${count}`
}

export function useKeygen() {
  const [keyGen] = useState(Keygen)
  const [key, setKey] = useState('-1')
  const gen = useCallback(() => setKey(keyGen.next().value), [keyGen])
  return { keyGen, key, gen }
}

/** A key that changes with the dependencies: given to a subtree, it mounts that anew with its new properties. */
export function usePropsGuard(dependencies: readonly unknown[]): string {
  const { key, gen } = useKeygen()
  useDidUpdate(gen, dependencies)
  return key
}
