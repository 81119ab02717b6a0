/** Yields every item with its result, in order. The work on the next `ahead` items is already running by then. */
export async function* startAhead<Item, Outcome>(
  items: readonly Item[],
  ahead: number,
  work: (item: Item) => Promise<Outcome>,
): AsyncGenerator<[Item, Outcome]> {
  const running: Promise<Outcome>[] = []
  let started = 0
  for (const item of items) {
    while (started < items.length && running.length <= ahead) {
      const outcome = work(items[started]!)
      // A failure is thrown when its item is yielded. Until then, or if the reader stops earlier, it must not count as
      // unhandled.
      outcome.catch(() => {})
      running.push(outcome)
      started += 1
    }
    yield [item, await running.shift()!]
  }
}
