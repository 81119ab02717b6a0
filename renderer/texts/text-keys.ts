import type { english } from './english.ts'

type Table = typeof english

/** Keys that screens look up although the table never holds them: their default is the text. */
type KeyOutsideTable =
  | `serviceError.${string}`
  | `adminServiceError.${string}`
  | `aiArtifactPreview.button.${'code' | 'preview'}`
  | `aiArtifactPreview.${'close' | 'copied' | 'copy'}.tooltip`
  | `crash.${'analyzeButton' | 'analyzingButton'}`
  | `mcpServerDialog.${'add' | 'edit'}.title`
  | `hitchReporter.inspector.insight${'GameThread' | 'RenderThread' | 'Gpu'}`

export type TextKey = keyof Table | KeyOutsideTable

/** Keys whose text is in the table already. */
export type KnownTextKey = { [Key in keyof Table]: Table[Key] extends string ? Key : never }[keyof Table]

type TextOf<Key> = Key extends keyof Table ? Table[Key] : null

type Trimmed<Name> = Name extends ` ${infer Inner} ` ? Inner : Name

type PlaceholdersIn<Text> = Text extends `${string}{{${infer Name}}}${infer Rest}`
  ? Trimmed<Name> | PlaceholdersIn<Rest>
  : never

export type TextValue = string | number

/** One value for each placeholder of the text. */
export type TextValues<Key> = Record<PlaceholdersIn<TextOf<Key>> & string, TextValue>

/** Texts with a plural variant cannot be chosen without the count. */
export type TextCount<Key extends string> = `${Key}_plural` extends keyof Table
  ? { count: number }
  : { count?: number }

/** Without a text in the table, the screen's own default is needed. With one, a default would never be seen. */
type TextDefault<Key> =
  null extends TextOf<Key>
    ? { defaultValue: string; [placeholder: string]: TextValue | undefined }
    : { defaultValue?: never }

export type TextOptions<Key extends TextKey> = TextValues<Key> & TextCount<Key> & TextDefault<Key>

/** Keys that need neither a value nor a count nor a default. */
export type PlainTextKey = {
  [Key in keyof Table]: object extends TextOptions<Key> ? Key : never
}[keyof Table]
