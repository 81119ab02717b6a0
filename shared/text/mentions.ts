/** Mentions in assistant prompts: `@[Ann](u-1)` names a member, a channel (#), a build ($), a platform (*) or a crash (!). */
export const SUPPORTED_MENTION_SYMBOLS = ['@', '#', '$', '*', '!'] as const
export type MentionSymbol = (typeof SUPPORTED_MENTION_SYMBOLS)[number]

/**
 * The label is the shortest one that a value follows. Names and ids are far shorter than the limits, without which a
 * pasted log full of brackets would keep whoever looks for mentions busy for hours.
 */
export const MENTION_REGEX = /([@#$*!])\[((?:(?!\]\([^)]).){0,1000})\]\(([^)]{1,1000})\)/g

/** A mention being typed at the end of the text; its group is the query so far. */
export const MENTION_QUERY_REGEX = /[@#$*!](\S*)$/

export type MentionPart = string | { type: MentionSymbol; label: string }

export interface Mention {
  type: MentionSymbol
  label: string
  id: string
}

/**
 * The text form of a mention. Its label may come from a stranger's game: whatever would end the mention early is
 * taken out, so that the rest of it never stands in the prompt as if the member had written it.
 */
export function writeMention({ type, label, id }: Mention): string {
  const quiet = label.replace(/[\n\r\u2028\u2029]/g, '').replaceAll('](', '] (')
  return `${type}[${quiet}](${id.replaceAll(')', '')})`
}

const LONGEST_CRASH_LABEL = 120

/** The first words of a crash's message. */
export function buildCrashAnalysisLabel(message: string): string {
  const line = message.replaceAll('\n', '')
  return line.length > LONGEST_CRASH_LABEL ? `${line.slice(0, LONGEST_CRASH_LABEL)}...` : line
}

/** `crashId` is the id of the event. */
export interface CrashReference {
  gameVersionId: string
  issueId: string
  crashId: string
}

export const buildCrashIssueId = ({ gameVersionId, issueId, crashId }: CrashReference): string =>
  `versionId:${gameVersionId},issueId:${issueId},eventId:${crashId}`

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
