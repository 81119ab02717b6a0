import type { Unsubscribe } from '../../../shared/core/events.ts'

type Change<State> = Partial<State> | ((current: State) => Partial<State>)

/** One record with many readers. Every change creates a new record, so one that was read before never changes. */
export class StateContainer<State extends object> {
  state: State
  private listeners = new Set<() => unknown>()

  constructor(initial: State) {
    this.state = initial
  }

  /**
   * Merges the change after the caller's synchronous code has finished. Resolves once every subscriber has finished,
   * including the promise that it returned.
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
