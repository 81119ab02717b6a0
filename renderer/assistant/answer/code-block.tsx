import { createContext, isValidElement, use } from 'react'
import type { ReactNode } from 'react'

import { ArtifactCard } from '../preview/artifact-card.tsx'
import styles from './answer.module.css'
import { CodeText } from './code-text.tsx'
import { CopyTextButton } from './copy-text-button.tsx'
import { FollowAnswerContext } from './follow-answer.ts'

/** How complete the surrounding block of the answer is. */
export interface Growth {
  /** The answer is still being written. */
  isGrowing: boolean
  /** This block itself is still being written. */
  isOpen: boolean
}
export const GrowthContext = createContext<Growth>({ isGrowing: false, isOpen: false })

interface Code {
  className?: string
  children?: ReactNode
}

/** Expects the `code` element that markdown makes of a code block. Its class names the language. */
export function CodeBlock({ children }: { children: ReactNode }) {
  const { className = '', children: content } = isValidElement<Code>(children) ? children.props : {}
  const code = typeof content === 'string' ? content : ''
  const language = /language-(\S+)/.exec(className)?.[1] ?? ''
  const { isGrowing, isOpen } = use(GrowthContext)
  const { showPage } = use(FollowAnswerContext)
  if (language === 'html') {
    return <ArtifactCard title="HTML Preview" isLoading={isOpen} onClick={() => showPage(code)} />
  }
  return (
    <div className={styles.code}>
      <CopyTextButton text={code} className={styles.copy} />
      <div className={styles.codeScroller}>
        <CodeText code={code} language={language} isGrowing={isGrowing} />
      </div>
    </div>
  )
}
