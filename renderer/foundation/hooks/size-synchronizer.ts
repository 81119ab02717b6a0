import { useEffect, useEffectEvent, useState } from 'react'

import { ChangeEventEmitter } from './eventful-primitive.ts'

/** What several elements report of themselves, so that each can take up the measure of all. */
export interface Accumulator<Value> {
  map: Map<symbol, Value>
  events: ChangeEventEmitter
  set(client: symbol, value: Value): void
  unset(client: symbol): void
  use<T>(read: (map: ReadonlyMap<symbol, Value>) => T): T
}

function make<Value>(): Accumulator<Value> {
  const map = new Map<symbol, Value>()
  const events = new ChangeEventEmitter()
  return {
    map,
    events,
    set(client, value) {
      map.set(client, value)
      events.emit('change', null)
    },
    unset(client) {
      map.delete(client)
      events.emit('change', null)
    },
    use: (read) => read(map),
  }
}

interface ClientOptions<Source extends Element, Value, Combined> {
  initialValue: Combined
  source: Source | null | undefined
  accumulator: Accumulator<Value> | null | undefined
  getValueFromSource: (source: Source) => Value
  getValueFromAccumulator: (state: {
    accumulatorData: [client: symbol, value: Value][]
    selfSymbol: symbol
  }) => Combined
}

/** Reports the source's measure at every resize and returns what the measures of all clients come to. */
function useClient<Source extends Element, Value, Combined>({
  initialValue,
  source,
  accumulator,
  getValueFromSource,
  getValueFromAccumulator,
}: ClientOptions<Source, Value, Combined>): Combined {
  const [selfSymbol] = useState(() => Symbol('size client'))
  const [combined, setCombined] = useState(initialValue)

  const measure = useEffectEvent(getValueFromSource)
  const combine = useEffectEvent(getValueFromAccumulator)

  useEffect(() => {
    if (!source || !accumulator) return
    const report = () => accumulator.set(selfSymbol, measure(source))
    const unsubscribe = accumulator.events.subscribe('change', () => {
      const value = combine({ accumulatorData: [...accumulator.map], selfSymbol })
      setCombined(() => value)
    })
    report()
    const observer = new ResizeObserver(report)
    observer.observe(source)
    return () => {
      observer.disconnect()
      unsubscribe()
      accumulator.unset(selfSymbol)
    }
  }, [source, accumulator, selfSymbol])

  return combined
}

export const SizeSynchronizer = { Accumulator: { make }, useClient }
