import { useAtomValue } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

const memoryAtom = atomWithLazy(() => new Map<string, unknown>())

/** Lets a screen find its last query again when the member comes back to it. A change re-renders nothing. */
export function useQueryParamPersistor<Param = string>(key: string) {
  const memory = useAtomValue(memoryAtom)
  const setParam = useCallback((param: Param) => void memory.set(key, param), [memory, key])
  return { param: memory.get(key) as Param | undefined, setParam }
}
