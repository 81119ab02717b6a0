import { useDeferredValue, useMemo } from 'react'

import styles from './code-text.module.css'
import { highlight } from './highlight.ts'

interface CodeTextProps {
  code: string
  language: string
  /** Code is only highlighted once it is complete, and then with low priority. */
  isGrowing: boolean
}

/** Code with line numbers. */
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
