export type Unsubscribe = () => void

type Listener<Payload> = (payload: Payload) => unknown

/**
 * An event emitter whose event names and payloads are typed: `new BaseAppEvent<{ opened: string; closed: null }>()`.
 */
export class BaseAppEvent<Events extends object> {
  listeners = new Map<keyof Events, Set<Listener<never>>>()

  getEventListenerSet<Name extends keyof Events>(name: Name): Set<Listener<Events[Name]>> {
    let listenerSet = this.listeners.get(name)
    if (!listenerSet) this.listeners.set(name, (listenerSet = new Set()))
    return listenerSet as Set<Listener<Events[Name]>>
  }

  /** Calls the listeners in the order in which they subscribed. If one throws, the rest are not called. */
  emit<Name extends keyof Events>(name: Name, payload: Events[Name]): unknown[] {
    return [...this.getEventListenerSet(name)].map((listener) => listener(payload))
  }

  subscribe<Name extends keyof Events>(name: Name, listener: Listener<Events[Name]>): Unsubscribe {
    this.getEventListenerSet(name).add(listener)
    return () => this.unsubscribe(name, listener)
  }

  unsubscribe<Name extends keyof Events>(name: Name, listener: Listener<Events[Name]>): void {
    this.getEventListenerSet(name).delete(listener)
  }

  clear(name: keyof Events): void {
    this.listeners.get(name)?.clear()
  }
}
