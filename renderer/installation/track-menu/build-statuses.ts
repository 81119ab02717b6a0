/** Selects the statuses of a build, each by its `cli_option`. */

/** Stands for "Not set". It is never combined with another status. */
const NONE = 'tbd'
const MOST = 5

export const isNotSet = (selection: readonly string[]): boolean =>
  selection.length === 0 || selection.includes(NONE)

export const notSet: readonly string[] = [NONE]

/** Returns the selection unchanged if there is no room for another status. */
export function toggleBuildStatus(selection: readonly string[], option: string): readonly string[] {
  const others = selection.filter((chosen) => chosen !== option && chosen !== NONE)
  const next = selection.includes(option) ? others : [...others, option]
  if (next.length === 0) return notSet
  return next.length > MOST ? selection : next
}

/** Ignores the order. */
export const areSameStatuses = (one: readonly string[], other: readonly string[]): boolean =>
  one.length === other.length && one.every((option) => other.includes(option))
