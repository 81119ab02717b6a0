/** Mentions in assistant prompts: `@[Ann](u-1)` names a member, a channel (#), a build ($), a platform (*) or a crash (!). */
export const SUPPORTED_MENTION_SYMBOLS = ['@', '#', '$', '*', '!'] as const
export type MentionSymbol = (typeof SUPPORTED_MENTION_SYMBOLS)[number]

/**
 * The label ends at the first `](` that is followed by an id. The length limits are far above real names and ids.
 * Without them, searching a pasted log full of brackets could take hours.
 */
export const MENTION_REGEX = /([@#$*!])\[((?:(?!\]\([^)]).){0,1000})\]\(([^)]{1,1000})\)/g

/** Matches a mention that is being typed at the end of the text. The group is the search text so far. */
export const MENTION_QUERY_REGEX = /[@#$*!](\S*)$/

export type MentionPart = string | { type: MentionSymbol; label: string }

export interface Mention {
  type: MentionSymbol
  label: string
  id: string
}

/**
 * Returns the mention as text. A label may come from somebody else's game. Characters that would end the mention early
 * are removed, so that the label can't add text to the member's prompt.
 */
export function writeMention({ type, label, id }: Mention): string {
  const quiet = label.replace(/[\n\r\u2028\u2029]/g, '').replaceAll('](', '] (')
  return `${type}[${quiet}](${id.replaceAll(')', '')})`
}

const LONGEST_CRASH_LABEL = 120

/** The beginning of the crash's message. */
export function buildCrashAnalysisLabel(message: string): string {
  const line = message.replaceAll('\n', '')
  if (line.length <= LONGEST_CRASH_LABEL) return line
  // The cut may split an emoji, and the assistant's service refuses half of one.
  return `${line.slice(0, LONGEST_CRASH_LABEL).toWellFormed()}...`
}

/** `crashId` is the event's id. */
export interface CrashReference {
  gameVersionId: string
  issueId: string
  crashId: string
}

export const buildCrashIssueId = ({ gameVersionId, issueId, crashId }: CrashReference): string =>
  `versionId:${gameVersionId},issueId:${issueId},eventId:${crashId}`

/** Splits the text into plain text and mentions. */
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
