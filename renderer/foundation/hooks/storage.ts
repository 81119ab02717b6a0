import { useAtomValue, useSetAtom, useStore } from 'jotai'
import { RESET } from 'jotai/utils'
import type { atomWithReset } from 'jotai/utils'
import { useCallback, useRef, useState } from 'react'

import { sleep } from '../../../shared/core/clock.ts'
import { reportTo } from '../logging/page-logger.ts'
import { keptTextHere } from './kept-here.ts'

type ResettableAtom<Value> = ReturnType<typeof atomWithReset<Value>>
type Change<Value> = Value | ((current: Value) => Value)

/** `set` resolves after this pause, so that other windows and a reload right afterwards find the new value. */
const WRITE_REST_MS = 100

const applyChange = <Value>(change: Change<Value>, current: Value): Value =>
  typeof change === 'function' ? (change as (current: Value) => Value)(current) : change

function readEntry<Value>(key: string, fallback: Value): Value {
  const stored = keptTextHere(key).get()
  if (!stored) return fallback
  try {
    return JSON.parse(stored) as Value
  } catch (error) {
    reportTo(`[localStorage] / ${key}`)(error)
    return fallback
  }
}

/** An atom whose value is kept in local storage. */
export function useAtomLocalStorage<Value>({
  key,
  baseAtom,
}: {
  key: string
  baseAtom: ResettableAtom<Value>
}) {
  const store = useStore()
  const read = useCallback(
    (fallback = store.get(baseAtom)): Value => readEntry(key, fallback),
    [key, baseAtom, store],
  )
  loadWhenMounted(baseAtom, read)
  const value = useAtomValue(baseAtom)
  const setAtom = useSetAtom(baseAtom)

  const set = useCallback(
    (change: Change<Value>): Promise<void> => {
      const next = applyChange(change, store.get(baseAtom))
      keptTextHere(key).set(JSON.stringify(next))
      setAtom(() => next)
      return sleep(WRITE_REST_MS)
    },
    [key, baseAtom, store, setAtom],
  )
  const reset = useCallback(() => {
    keptTextHere(key).forget()
    setAtom(RESET)
  }, [key, setAtom])
  return [value, set, reset, read] as const
}

function loadWhenMounted<Value>(baseAtom: ResettableAtom<Value>, read: () => Value) {
  baseAtom.onMount = (setAtom) => setAtom(() => read())
}

/** A component's own state, kept in local storage. */
export function useLocalStorage<Value>({
  key,
  defaultState,
  onSetItem,
}: {
  key: string
  defaultState: Value
  onSetItem?: (json: string) => void
}) {
  const read = (): Value => readEntry(key, defaultState)
  const [value, setValue] = useState(read)
  // Two changes before the next render must both count.
  const newest = useRef(value)
  const take = (next: Value) => {
    newest.current = next
    setValue(() => next)
  }

  function set(change: Change<Value>): Promise<void> {
    const next = applyChange(change, newest.current)
    const json = JSON.stringify(next)
    keptTextHere(key).set(json)
    onSetItem?.(json)
    take(next)
    return sleep(WRITE_REST_MS)
  }
  function reset() {
    keptTextHere(key).forget()
    take(defaultState)
  }
  return [value, set, reset, read] as const
}
