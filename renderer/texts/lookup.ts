import { english } from './english.ts'
import { parseTags } from './tags.ts'
import type { TextPart } from './tags.ts'
import type { PlainTextKey, TextKey, TextOptions, TextValue } from './text-keys.ts'

const table = new Map<string, string | null>(Object.entries(english))

type Values = Readonly<Record<string, TextValue | undefined>>

/** The text before its placeholders are filled. The table beats the screen's default. */
export function findText(key: string, options: { count?: number; defaultValue?: string } = {}): string {
  const { count, defaultValue } = options
  const isPlural = count !== undefined && count !== 1
  const plural = isPlural ? table.get(`${key}_plural`) : undefined
  return plural ?? table.get(key) ?? defaultValue ?? key
}

/** Fills in one pass, so that braces inside a value stay as they are. */
export function fillPlaceholders(text: string, values: Values): string {
  return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (_, name: string) => String(values[name] ?? ''))
}

/** The text of a key with its values filled in. It can be called anywhere, also outside components. */
export function t(key: PlainTextKey): string
export function t<Key extends TextKey>(key: Key, options: TextOptions<Key>): string
export function t(key: string, options: Values & { count?: number; defaultValue?: string } = {}): string {
  return fillPlaceholders(findText(key, options), options)
}

const withoutTags = (parts: readonly TextPart[]): string =>
  parts.map((part) => (typeof part === 'string' ? part : withoutTags(part.parts))).join('')

/** For a text with tags, in a place that shows plain text only. */
export const tPlain = <Key extends TextKey>(key: Key, values: TextOptions<Key>): string =>
  fillPlaceholders(withoutTags(parseTags(findText(key))), values)
