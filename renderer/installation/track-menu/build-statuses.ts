/** Of the selection of a build's statuses, which builds carry by their `cli_option`. */

/** Stands for "Not set", and never beside another one. */
const NONE = 'tbd'
const MOST = 5

export const isNotSet = (selection: readonly string[]): boolean =>
  selection.length === 0 || selection.includes(NONE)

export const notSet: readonly string[] = [NONE]

/** The same selection when there is no room for one more. */
export function toggleBuildStatus(selection: readonly string[], option: string): readonly string[] {
  const others = selection.filter((chosen) => chosen !== option && chosen !== NONE)
  const next = selection.includes(option) ? others : [...others, option]
  if (next.length === 0) return notSet
  return next.length > MOST ? selection : next
}

/** Whatever their order. */
export const areSameStatuses = (one: readonly string[], other: readonly string[]): boolean =>
  one.length === other.length && one.every((option) => other.includes(option))
