import { useCallback, useState, useSyncExternalStore } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'

export interface ChangeEvents {
  change: null
}

export class ChangeEventEmitter extends BaseAppEvent<ChangeEvents> {}

export interface EventfulPrimitive<Value> {
  id: symbol
  events: ChangeEventEmitter
  value: Value
  getValue(): Value
  set(value: Value): void
  /** Call it after the value was changed in place. */
  signalAsChanged(): void
}

function make<Value>(initial: Value): EventfulPrimitive<Value> {
  const events = new ChangeEventEmitter()
  const primitive: EventfulPrimitive<Value> = {
    id: Symbol('EventfulPrimitive'),
    events,
    value: initial,
    getValue: () => primitive.value,
    set(value) {
      primitive.value = value
      events.emit('change', null)
    },
    signalAsChanged: () => void events.emit('change', null),
  }
  return primitive
}

/** Creates a copy on every change. React compares by identity, and would miss a value that was changed in place. */
function observe<Value>(primitive: EventfulPrimitive<Value>) {
  let shown = primitive
  primitive.events.subscribe('change', () => {
    shown = { ...primitive }
  })
  return { events: primitive.events, getShown: () => shown }
}

/** One observable value for the component's lifetime. The component renders again on every change. */
function use<Value>(initial: Value, dependencies: readonly unknown[] = []): EventfulPrimitive<Value> {
  const [{ events, getShown }] = useState(() => observe(make(initial)))
  const subscribe = useCallback(
    (onChange: () => void) => events.subscribe('change', onChange),
    // oxlint-disable-next-line react/exhaustive-deps
    [events, ...dependencies],
  )
  return useSyncExternalStore(subscribe, getShown)
}

export const EventfulPrimitive = { make, use }
