import type { ReactNode } from 'react'

import { MENTION_REGEX } from '../../../shared/text/mentions.ts'
import type { MentionSymbol } from '../../../shared/text/mentions.ts'
import { MentionChip } from '../composer/mention-chip.tsx'
import styles from './answer.module.css'

/** A fenced code block or a mention. Where they overlap, the one that begins first wins. */
const CODE_OR_MENTION = new RegExp(`\`\`\`([^]*?)\`\`\`|${MENTION_REGEX.source}`, 'g')

/** The member's question as they wrote it. An unclosed fence is plain text. */
export function UserMessage({ text }: { text: string }) {
  const parts: ReactNode[] = []
  let end = 0
  for (const match of text.matchAll(CODE_OR_MENTION)) {
    const [whole, code, type, label = ''] = match
    parts.push(
      text.slice(end, match.index),
      code === undefined ? (
        <MentionChip key={match.index} type={type as MentionSymbol} label={label} />
      ) : (
        <pre key={match.index}>{code}</pre>
      ),
    )
    end = match.index + whole.length
  }
  return (
    <div className={styles.question}>
      {parts}
      {text.slice(end)}
    </div>
  )
}
