import { useAtomValue } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

const memoryAtom = atomWithLazy(() => new Map<string, unknown>())

/** Remembers a screen's last query until the member returns to it. Changes cause no re-render. */
export function useQueryParamPersistor<Param = string>(key: string) {
  const memory = useAtomValue(memoryAtom)
  const setParam = useCallback((param: Param) => void memory.set(key, param), [memory, key])
  return { param: memory.get(key) as Param | undefined, setParam }
}
