import type { PathValue } from './description.ts'

const NAME = /\{(\w+)\}/g

export const pathNames = (path: string): string[] => Array.from(path.matchAll(NAME), ([, name]) => name!)

/** Characters that are valid in a path segment although `encodeURIComponent` encodes them. */
const BARE_IN_SEGMENT = /%(?:24|26|2B|2C|3A|3B|3D|40)/g

/**
 * A value always fills exactly one segment. Empty values and "." or ".." are rejected, because they would change the
 * path: a call that deletes one item could then delete the whole list.
 */
function toSegment(name: string, value: PathValue | undefined): string {
  const text = String(value ?? '')
  if (text === '' || text === '.' || text === '..')
    throw new Error(`An address cannot hold '${text}' as its ${name}`)
  return encodeURIComponent(text).replace(BARE_IN_SEGMENT, decodeURIComponent)
}

export const fillPath = (path: string, values: Record<string, PathValue>): string =>
  path.replace(NAME, (_, name: string) => toSegment(name, values[name]))
