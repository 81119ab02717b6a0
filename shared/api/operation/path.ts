import type { PathValue } from './description.ts'

const NAME = /\{(\w+)\}/g

export const pathNames = (path: string): string[] => Array.from(path.matchAll(NAME), ([, name]) => name!)

/** What a path segment may hold besides letters, digits and "-._~", and `encodeURIComponent` would encode. */
const BARE_IN_SEGMENT = /%(?:24|26|2B|2C|3A|3B|3D|40)/g

/**
 * One value fills exactly one segment. An empty value or a dot segment would name another resource, and
 * deleting one member of a list would then delete the list.
 */
function toSegment(name: string, value: PathValue | undefined): string {
  const text = String(value ?? '')
  if (text === '' || text === '.' || text === '..')
    throw new Error(`An address cannot hold '${text}' as its ${name}`)
  return encodeURIComponent(text).replace(BARE_IN_SEGMENT, decodeURIComponent)
}

export const fillPath = (path: string, values: Record<string, PathValue>): string =>
  path.replace(NAME, (_, name: string) => toSegment(name, values[name]))
