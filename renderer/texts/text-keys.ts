import type { english } from './english.ts'

type Table = typeof english

/** Keys that are looked up although the table has no text for them. Screens pass the text as the default. */
type KeyOutsideTable =
  | `serviceError.${string}`
  | `adminServiceError.${string}`
  | `aiArtifactPreview.button.${'code' | 'preview'}`
  | `aiArtifactPreview.${'close' | 'copied' | 'copy'}.tooltip`
  | `crash.${'analyzeButton' | 'analyzingButton'}`
  | `mcpServerDialog.${'add' | 'edit'}.title`
  | `hitchReporter.inspector.insight${'GameThread' | 'RenderThread' | 'Gpu'}`

export type TextKey = keyof Table | KeyOutsideTable

/** Keys that have a text in the table. */
export type KnownTextKey = { [Key in keyof Table]: Table[Key] extends string ? Key : never }[keyof Table]

type TextOf<Key> = Key extends keyof Table ? Table[Key] : null

type Trimmed<Name> = Name extends ` ${infer Inner} ` ? Inner : Name

type PlaceholdersIn<Text> = Text extends `${string}{{${infer Name}}}${infer Rest}`
  ? Trimmed<Name> | PlaceholdersIn<Rest>
  : never

export type TextValue = string | number

/** The text needs one value for each of its placeholders. */
export type TextValues<Key> = Record<PlaceholdersIn<TextOf<Key>> & string, TextValue>

/** If the text has a plural form, `count` is required to choose the form. */
export type TextCount<Key extends string> = `${Key}_plural` extends keyof Table
  ? { count: number }
  : { count?: number }

/** A default is required if the table has no text, and forbidden if it has one, because it would never be shown. */
type TextDefault<Key> =
  null extends TextOf<Key>
    ? { defaultValue: string; [placeholder: string]: TextValue | undefined }
    : { defaultValue?: never }

export type TextOptions<Key extends TextKey> = TextValues<Key> & TextCount<Key> & TextDefault<Key>

/** Keys that need no values, no count and no default. */
export type PlainTextKey = {
  [Key in keyof Table]: object extends TextOptions<Key> ? Key : never
}[keyof Table]
