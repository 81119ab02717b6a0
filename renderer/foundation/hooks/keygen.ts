/** Generates unique texts: a random id that all of them share, a dash and a counter. */
export function* Keygen(): Generator<string, never> {
  const uuid = crypto.randomUUID()
  for (let count = 0; ; count = (count + 1) % Number.MAX_SAFE_INTEGER) yield `${uuid}-${count}`
}
