import { useDeferredValue, useMemo } from 'react'

import styles from './code-text.module.css'
import { highlight } from './highlight.ts'

interface CodeTextProps {
  code: string
  language: string
  /** Colours come once nothing is added any more, and let everything else go first. */
  isGrowing: boolean
}

/** Code with the numbers of its lines. */
export function CodeText({ code, language, isGrowing }: CodeTextProps) {
  const isPlain = useDeferredValue(isGrowing, true)
  const content = useMemo(() => (isPlain ? code : highlight(code, language)), [isPlain, code, language])
  return (
    <pre className={styles.code}>
      <span className={styles.numbers} aria-hidden>
        {numberLines(code)}
      </span>
      <code>{content}</code>
    </pre>
  )
}

function numberLines(code: string): string {
  const { length } = code.trimEnd().split('\n')
  return Array.from({ length }, (_, at) => at + 1).join('\n')
}
