type Bound = number | string | undefined

/**
 * The next number up or down, as text. Null when it would exceed a limit. A text that is not a number counts as 0, and
 * so does a missing lower limit.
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
