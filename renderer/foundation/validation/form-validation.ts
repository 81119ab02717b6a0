/** The errors of a form by field. A field without an error is valid. */
export class Validation<ErrorKey extends string = string> {
  /**
   * A field set to null stays in the map and counts as valid.
   */
  validationMap = new Map<string, ErrorKey | null>()
  /**
   * As a set, it calls a listener that was added twice just once per change.
   */
  subscriber = new Set<() => void>()

  set(field: string, error: ErrorKey | null): void {
    this.validationMap.set(field, error)
    this.notifySubscribers()
  }

  get(field: string): ErrorKey | null {
    return this.validationMap.get(field) ?? null
  }

  clear(): void {
    // Listeners stay registered and hear of the change.
    this.validationMap.clear()
    this.notifySubscribers()
  }

  isAllValid(): boolean {
    // A form with no fields set yet is valid too.
    return [...this.validationMap.values()].every((error) => error === null)
  }

  listen(listener: () => void): void {
    this.subscriber.add(listener)
  }

  unlisten(listener: () => void): void {
    this.subscriber.delete(listener)
  }

  clearSubscriber(): void {
    this.subscriber.clear()
  }

  notifySubscribers(): void {
    for (const listener of this.subscriber) listener()
  }
}
