import clsx from 'clsx'
import { useMemo } from 'react'

import { t } from '../../texts/texts.ts'
import { EmptyState } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'

const LINES_PER_BLOCK = 200

/** The browser only lays out the blocks that are visible. Ten megabytes in one block would freeze the page. */
export function cutIntoBlocks(text: string): string[] {
  const blocks: string[] = []
  let start = 0
  while (start < text.length) {
    let end = start
    for (let line = 0; line < LINES_PER_BLOCK && end < text.length; line++) {
      end = text.indexOf('\n', end) + 1 || text.length
    }
    blocks.push(text.slice(start, end))
    start = end
  }
  return blocks
}

interface LongTextProps {
  /** The name for screen readers. The text can be focused, so that it can be scrolled by keyboard. */
  label: string
  className?: string
  children: string
}

/** Shows the content of a text file. */
export function LongText({ label, children, className }: LongTextProps) {
  const blocks = useMemo(() => cutIntoBlocks(children), [children])
  if (blocks.length === 0) return <EmptyState title={t('common.noData')} />
  return (
    <div role="group" aria-label={label} tabIndex={0} className={clsx(styles.longText, className)}>
      {blocks.map((block, at) => (
        <div key={at}>{block}</div>
      ))}
    </div>
  )
}
