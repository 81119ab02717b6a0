import { useEffect, useState } from 'react'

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
  /** For values that were changed in place. */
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

/** One observable value for the component's life. It renders again on every change. */
function use<Value>(initial: Value, dependencies: readonly unknown[] = []): EventfulPrimitive<Value> {
  const [primitive] = useState(() => make(initial))
  const [shown, setShown] = useState(primitive)

  useEffect(() => {
    const show = () => setShown({ ...primitive })
    // A child's effect may have changed the value before this one could listen.
    setShown((current) => (Object.is(current.value, primitive.value) ? current : { ...primitive }))
    return primitive.events.subscribe('change', show)
    // oxlint-disable-next-line react/exhaustive-deps
  }, [primitive, ...dependencies])

  return shown
}

export const EventfulPrimitive = { make, use }
