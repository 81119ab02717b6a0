import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { EffectCallback } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'

/** Returns the debounced value, the setter and the immediate value. */
export function useDebounceState<Value>(initial: Value, delayMs = 500) {
  const [immediate, setImmediate] = useState(initial)
  const [settled, setSettled] = useState(initial)
  useEffect(() => {
    return systemClock.after(delayMs, () => setSettled(() => immediate))
  }, [immediate, delayMs])
  return [settled, setImmediate, immediate] as const
}

/** An effect that skips its first run after mounting. */
export function useDidUpdate(effect: EffectCallback, dependencies: readonly unknown[]): void {
  const isMounted = useRef(false)
  useEffect(() => {
    if (isMounted.current) return effect()
    isMounted.current = true
    // oxlint-disable-next-line react/exhaustive-deps
  }, dependencies)
  useEffect(
    () => () => {
      isMounted.current = false
    },
    [],
  )
}

/** `update` changes only the given fields. It accepts them directly or as a function of the current record. */
export function useRecordState<State extends object>(initial: State) {
  const [record, setRecord] = useState(initial)
  const update = useCallback((change: Partial<State> | ((current: State) => Partial<State>)) => {
    setRecord((current) => ({ ...current, ...(typeof change === 'function' ? change(current) : change) }))
  }, [])
  return [record, update] as const
}

/** Passed to the transform as the previous output when there is none yet. */
export const CacheEmpty = Symbol('CacheEmpty')

/**
 * Derives an output from each new input and the previous output. A transform that finds no relevant change returns the
 * previous output, and the component does not render again.
 */
export function useTransformableCache<Input, Output>(
  input: Input,
  transform: (previous: Output | typeof CacheEmpty, input: Input) => Output,
): Output {
  const [output, setOutput] = useState(() => transform(CacheEmpty, input))
  const refresh = useEffectEvent((newest: Input) => {
    const next = transform(output, newest)
    if (next !== output) setOutput(() => next)
  })
  // In an effect, because each input must be transformed exactly once, not in every render.
  // oxlint-disable-next-line react/set-state-in-effect
  useEffect(() => refresh(input), [input])
  return output
}

export function useUniqueSymbolGen() {
  const [state, setState] = useState(() => Symbol('unique'))
  const generate = useCallback(() => setState(Symbol('unique')), [])
  return { state, generate }
}
