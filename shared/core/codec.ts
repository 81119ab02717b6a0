/**
 * Runtime checks for data from outside: backend replies, files, tools and the other process.
 *
 * A codec never copies or changes a value. Unknown fields stay. `is` is fast; mismatches are collected only for a
 * value that it rejects.
 */
import { left, right } from './result.ts'
import type { Result } from './result.ts'

export interface Mismatch {
  value: unknown
  /**
   * The steps from the root to the value, each written `key: typeName` and joined by "/". The root has an empty key.
   */
  path: string
}

export interface Codec<T> {
  readonly name: string
  readonly is: (value: unknown) => value is T
  readonly explain: (value: unknown, path: string, found: Mismatch[]) => void
  /** True if the value or a part of it is secret. Mismatch reports then hide the value. */
  readonly isConfidential?: boolean
}

/** A field that may be missing from its record. */
export interface OptionalCodec<T> extends Codec<T | undefined> {
  readonly isOptional: true
}

export type TypeOf<C> = C extends Codec<infer T> ? T : never

type Fields = Record<string, Codec<unknown>>
type OptionalKeys<F extends Fields> = {
  [K in keyof F]: F[K] extends OptionalCodec<unknown> ? K : never
}[keyof F]
type Flat<T> = { [K in keyof T]: T[K] }
export type RecordOf<F extends Fields> = Flat<
  { [K in Exclude<keyof F, OptionalKeys<F>>]: TypeOf<F[K]> } & {
    [K in OptionalKeys<F>]?: Exclude<TypeOf<F[K]>, undefined>
  }
>

/** Returns the unchanged value, or a list of everything in it that doesn't match. */
export function decode<T>(codec: Codec<T>, value: unknown): Result<Mismatch[], T> {
  if (codec.is(value)) return right(value)
  const found: Mismatch[] = []
  codec.explain(value, step('', codec), found)
  return left(found)
}

/** Returns null if the text is not valid JSON or the value doesn't match. */
export function decodeJson<T>(codec: Codec<T>, text: string): T | null {
  try {
    const value: unknown = JSON.parse(text)
    return codec.is(value) ? value : null
  } catch {
    return null
  }
}

/** `JSON.stringify` turns NaN and Infinity into "null". */
const toText = (value: unknown) => (typeof value === 'number' ? String(value) : JSON.stringify(value))

export function describeMismatches(mismatches: readonly Mismatch[]): string {
  return mismatches.map(({ value, path }) => `Invalid value ${toText(value)} supplied to ${path}`).join('\n')
}

/** Contains only the places, not the values. For records that may hold tokens, keys or passwords. */
export function describeMismatchPaths(mismatches: readonly Mismatch[]): string {
  return mismatches.map(({ path }) => `Invalid value supplied to ${path}`).join('\n')
}

export const HIDDEN_VALUE = '[hidden]'

const step = (key: string | number, codec: Codec<unknown>) => `${key}: ${codec.name}`

function makeCodec<T>(
  name: string,
  is: (value: unknown) => boolean,
  explain: Codec<T>['explain'] = (value, path, found) => found.push({ value, path }),
  parts: readonly Codec<unknown>[] = [],
): Codec<T> {
  return { name, is: is as Codec<T>['is'], explain, isConfidential: holdsSecrets(parts) }
}

const holdsSecrets = (parts: readonly Codec<unknown>[]) => parts.some((part) => part.isConfidential)

/** If a list or record with secrets was expected, the unexpected value may contain them too, so it is hidden. */
const refusal = (value: unknown, path: string, parts: readonly Codec<unknown>[]): Mismatch => ({
  value: holdsSecrets(parts) ? HIDDEN_VALUE : value,
  path,
})

type Part = readonly [key: string | number, value: unknown, codec: Codec<unknown>]

/**
 * For lists and records: reports each part that doesn't match, or the whole value if it is no list or record at all.
 */
const explainParts =
  <Container>(
    accepts: (value: unknown) => value is Container,
    codecs: readonly Codec<unknown>[],
    partsOf: (container: Container) => readonly Part[],
  ): Codec<unknown>['explain'] =>
  (value, path, found) => {
    if (!accepts(value)) return found.push(refusal(value, path, codecs))
    for (const [key, part, codec] of partsOf(value)) {
      if (!codec.is(part)) codec.explain(part, `${path}/${step(key, codec)}`, found)
    }
  }

export const text = makeCodec<string>('string', (value) => typeof value === 'string')
export const number = makeCodec<number>('number', (value) => typeof value === 'number')
export const boolean = makeCodec<boolean>('boolean', (value) => typeof value === 'boolean')
export const nothing = makeCodec<null>('null', (value) => value === null)
export const anything = makeCodec<unknown>('unknown', () => true)
export const anyRecord = makeCodec<Record<string, unknown>>('UnknownRecord', isRecord)

/** Gives a value a type without checking it. Only for values that our own main process creates. */
export const trusted = <T>(name = 'trusted'): Codec<T> => makeCodec<T>(name, () => true)

export function literal<const T extends string | number | boolean>(expected: T): Codec<T> {
  return makeCodec(JSON.stringify(expected), (value) => value === expected)
}

export function oneOf<const T extends string | number>(...names: readonly T[]): Codec<T> {
  const allowed = new Set<unknown>(names)
  return makeCodec(names.map((name) => JSON.stringify(name)).join(' | '), (value) => allowed.has(value))
}

/** Accepts the names of an `Enum`. */
export function nameOf<T extends string>(names: Readonly<Record<T, T>>): Codec<T> {
  return oneOf(...(Object.values(names) as T[]))
}

export function nullable<T>(codec: Codec<T>): Codec<T | null> {
  return makeCodec(`(${codec.name} | null)`, (value) => value === null || codec.is(value), codec.explain, [
    codec,
  ])
}

/** The field may be missing, but not null. */
export function optional<T>(codec: Codec<T>): OptionalCodec<T> {
  const made = makeCodec<T | undefined>(
    `(${codec.name} | undefined)`,
    (value) => value === undefined || codec.is(value),
    codec.explain,
    [codec],
  )
  return { ...made, isOptional: true }
}

/** The field may be missing or null. */
export const optionalOrNull = <T>(codec: Codec<T>): OptionalCodec<T | null> => optional(nullable(codec))

export function record<const F extends Fields>(fields: F, name?: string): Codec<RecordOf<F>> & { fields: F } {
  const keys = Object.keys(fields)
  const codecs = Object.values(fields)
  const checks = codecs.map((codec) => codec.is)
  const codec = makeCodec<RecordOf<F>>(
    name ?? `{ ${keys.map((key, at) => `${key}: ${codecs[at]!.name}`).join(', ')} }`,
    (value) => {
      if (!isRecord(value)) return false
      for (let at = 0; at < keys.length; at++) if (!checks[at]!(value[keys[at]!])) return false
      return true
    },
    explainParts(isRecord, codecs, (value) => keys.map((key, at) => [key, value[key], codecs[at]!])),
    codecs,
  )
  return { ...codec, fields }
}

export function list<T>(item: Codec<T>, name = `Array<${item.name}>`): Codec<T[]> {
  return makeCodec(
    name,
    (value) => {
      if (!Array.isArray(value)) return false
      for (let at = 0; at < value.length; at++) if (!item.is(value[at])) return false
      return true
    },
    explainParts(Array.isArray, [item], (value) => Array.from(value, (entry, at) => [at, entry, item])),
    [item],
  )
}

/** A record with any keys, whose values all have the same type. */
export function dictionary<T>(item: Codec<T>, name = `{ [key]: ${item.name} }`): Codec<Record<string, T>> {
  return makeCodec(
    name,
    (value) => {
      if (!isRecord(value)) return false
      for (const key in value) if (!item.is(value[key])) return false
      return true
    },
    explainParts(isRecord, [item], (value) =>
      Object.entries(value).map(([key, entry]) => [key, entry, item]),
    ),
    [item],
  )
}

export function tuple<const C extends readonly Codec<unknown>[]>(
  ...items: C
): Codec<{ -readonly [K in keyof C]: TypeOf<C[K]> }> {
  const accepts = (value: unknown): value is unknown[] =>
    Array.isArray(value) && value.length === items.length
  return makeCodec(
    `[${items.map((item) => item.name).join(', ')}]`,
    (value) => accepts(value) && items.every((item, at) => item.is(value[at])),
    explainParts(accepts, items, (value) => items.map((item, at) => [at, value[at], item])),
    items,
  )
}

/** Accepts a value that matches at least one member. Members are tried in order. */
export function union<const C extends readonly Codec<unknown>[]>(...members: C): Codec<TypeOf<C[number]>> {
  return makeCodec(
    `(${members.map((member) => member.name).join(' | ')})`,
    (value) => members.some((member) => member.is(value)),
    (value, path, found) => {
      for (const [at, member] of members.entries()) {
        member.explain(value, `${path}/${step(at, member)}`, found)
      }
    },
    members,
  )
}

/** Accepts a value that matches both codecs, such as a record with the fields of two. */
export function both<A, B>(first: Codec<A>, second: Codec<B>, name?: string): Codec<Flat<A & B>> {
  return makeCodec(
    name ?? `(${first.name} & ${second.name})`,
    (value) => first.is(value) && second.is(value),
    (value, path, found) => {
      if (!first.is(value)) first.explain(value, path, found)
      if (!second.is(value)) second.explain(value, path, found)
    },
    [first, second],
  )
}

export function refine<T>(codec: Codec<T>, name: string, holds: (value: T) => boolean): Codec<T> {
  return makeCodec(
    name,
    (value) => codec.is(value) && holds(value),
    (value, path, found) => {
      if (codec.is(value)) found.push(refusal(value, path, [codec]))
      else codec.explain(value, path, found)
    },
    [codec],
  )
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
