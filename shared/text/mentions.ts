/** Mentions in assistant prompts: `@[Ann](u-1)` names a member, a channel (#), a build ($), a platform (*) or a crash (!). */
export const SUPPORTED_MENTION_SYMBOLS = ['@', '#', '$', '*', '!'] as const
export type MentionSymbol = (typeof SUPPORTED_MENTION_SYMBOLS)[number]

export const MENTION_REGEX = /([@#$*!])\[(.*?)\]\(([^)]+)\)/g

/** A mention being typed at the end of the text; its group is the query so far. */
export const MENTION_QUERY_REGEX = /[@#$*!](\S*)$/

export type MentionPart = string | { type: MentionSymbol; label: string }

/** The text in order: plain stretches and mentions. */
export function parseMentions(text: string): MentionPart[] {
  const parts: MentionPart[] = []
  let end = 0
  for (const match of text.matchAll(MENTION_REGEX)) {
    parts.push(text.slice(end, match.index), { type: match[1] as MentionSymbol, label: match[2]! })
    end = match.index + match[0].length
  }
  parts.push(text.slice(end))
  return parts.filter((part) => part !== '')
}
