import clsx from 'clsx'

import type { Mention } from '../../../shared/text/mentions.ts'
import { t } from '../../texts/texts.ts'
import styles from './composer.module.css'

interface MentionDropdownProps {
  id: string
  mentions: readonly Mention[]
  /** The index of the mention that Enter inserts. */
  marked: number
  isLoading: boolean
  onChoose(mention: Mention): void
}

export const optionId = (listId: string, at: number): string => `${listId}-${at}`

/** Suggestions above the editor. The editor keeps the focus and handles the keys. */
export function MentionDropdown({ id, mentions, marked, isLoading, onChoose }: MentionDropdownProps) {
  if (isLoading || mentions.length === 0) {
    return (
      <p role="status" className={clsx('menuPanel', styles.list, styles.note)}>
        {isLoading ? 'Loading...' : t('common.noData')}
      </p>
    )
  }
  return (
    <div
      id={id}
      role="listbox"
      aria-label="Mentions"
      className={clsx('menuPanel', styles.list)}
      // Keeps the caret in the editor, where the mention will be inserted.
      onMouseDown={(event) => event.preventDefault()}
    >
      {mentions.map((mention, at) => (
        <div
          key={mention.id}
          id={optionId(id, at)}
          ref={at === marked ? showWhole : undefined}
          role="option"
          aria-selected={at === marked}
          className={clsx('menuRow', at === marked && 'isMarked')}
          onClick={() => onChoose(mention)}
        >
          <b className={styles.sign}>{mention.type}</b>
          <span className="cutText">{mention.label}</span>
        </div>
      ))}
    </div>
  )
}

const showWhole = (line: HTMLElement | null): void =>
  line?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
