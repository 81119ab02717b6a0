import { english } from './english.ts'
import { parseTags } from './tags.ts'
import type { TextPart } from './tags.ts'
import type { PlainTextKey, TextKey, TextOptions, TextValue } from './text-keys.ts'

const table = new Map<string, string | null>(Object.entries(english))

type Values = Readonly<Record<string, TextValue | undefined>>

/** Returns the text with its placeholders unfilled. A text in the table wins over the default. */
export function findText(key: string, options: { count?: number; defaultValue?: string } = {}): string {
  const { count, defaultValue } = options
  const isPlural = count !== undefined && count !== 1
  const plural = isPlural ? table.get(`${key}_plural`) : undefined
  return plural ?? table.get(key) ?? defaultValue ?? key
}

/** Fills all placeholders in one pass, so that braces inside a value are not treated as placeholders. */
export function fillPlaceholders(text: string, values: Values): string {
  return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (_, name: string) => String(values[name] ?? ''))
}

/** Returns the text of a key with its values filled in. It is no hook, so it works outside components too. */
export function t(key: PlainTextKey): string
export function t<Key extends TextKey>(key: Key, options: TextOptions<Key>): string
export function t(key: string, options: Values & { count?: number; defaultValue?: string } = {}): string {
  return fillPlaceholders(findText(key, options), options)
}

const withoutTags = (parts: readonly TextPart[]): string =>
  parts.map((part) => (typeof part === 'string' ? part : withoutTags(part.parts))).join('')

/** Like `t`, but removes the tags of the text. For places that can only show plain text. */
export const tPlain = <Key extends TextKey>(key: Key, values: TextOptions<Key>): string =>
  fillPlaceholders(withoutTags(parseTags(findText(key))), values)
