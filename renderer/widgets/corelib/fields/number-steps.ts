type Bound = number | string | undefined

/**
 * The text of the next number up or down, or null where the bounds end. A text that is no number counts as 0, and
 * so does a missing lower bound.
 */
export function stepNumber(
  text: string,
  by: 1 | -1,
  { min, max }: { min?: Bound; max?: Bound },
): string | null {
  const next = (Number(text) || 0) + by
  const highest = Number(max) || Number.POSITIVE_INFINITY
  const lowest = Number(min) || 0
  const isAllowed = by === 1 ? next <= highest : next >= lowest
  return isAllowed ? String(next) : null
}
