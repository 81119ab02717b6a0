/** Yields every item with its outcome, in order, while the work on the next few is already running. */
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
      // Its failure is met when its turn comes, or never, if the reader stops before.
      outcome.catch(() => {})
      running.push(outcome)
      started += 1
    }
    yield [item, await running.shift()!]
  }
}
