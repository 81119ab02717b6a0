import type { Unsubscribe } from '../../../shared/core/events.ts'

type Change<State> = Partial<State> | ((current: State) => Partial<State>)

/** One record for many readers. Every change makes a new record, so what a reader holds never changes under it. */
export class StateContainer<State extends object> {
  state: State
  private listeners = new Set<() => unknown>()

  constructor(initial: State) {
    this.state = initial
  }

  /**
   * Merges the change as soon as the caller's own work has ended, and resolves once every subscriber has
   * finished, with what it started and returned as a promise.
   */
  async setState(change: Change<State>): Promise<void> {
    await Promise.resolve()
    this.state = { ...this.state, ...(typeof change === 'function' ? change(this.state) : change) }
    await Promise.all([...this.listeners].map(async (listener) => listener()))
  }

  subscribe = (listener: () => unknown): Unsubscribe => {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  getState = (): State => this.state
}
