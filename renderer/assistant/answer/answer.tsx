import { memo, useState } from 'react'
import type { ComponentProps } from 'react'
import Markdown from 'react-markdown'
import type { Components } from 'react-markdown'
import { Link } from 'react-router'
import remarkGfm from 'remark-gfm'

import { CodeBlock, GrowingContext } from './code-block.tsx'
import { cutBlocks, listBlocks, NO_BLOCKS } from './blocks.ts'
import styles from './answer.module.css'

const OUTSIDE = /^(https?:|mailto:)/
const HUB = /^(kelvo-hub:\/)?\//

/** Nothing else can be followed: an answer may hold what a stranger's game has reported. */
const keepAddress = (url: string) => (OUTSIDE.test(url) || HUB.test(url) ? url : '')

function AnswerLink({ href = '', children }: ComponentProps<'a'>) {
  if (OUTSIDE.test(href)) {
    return (
      <a href={href} target="_blank" rel="noreferrer">
        {children}
      </a>
    )
  }
  return href === '' ? children : <Link to={href.replace('kelvo-hub://', '/')}>{children}</Link>
}

const elements: Components = {
  a: AnswerLink,
  // Pictures would tell their server that the member has read the answer.
  img: ({ alt }) => alt,
  pre: ({ children }) => <CodeBlock>{children}</CodeBlock>,
  table: ({ children }) => (
    <div className={styles.table}>
      <table>{children}</table>
    </div>
  ),
}

const remarkPlugins = [remarkGfm]

const Block = memo(function Block({ text }: { text: string }) {
  return (
    <Markdown components={elements} urlTransform={keepAddress} remarkPlugins={remarkPlugins}>
      {text}
    </Markdown>
  )
})

interface AnswerProps {
  text: string
  isGrowing?: boolean
}

/** Markdown, drawn by the hub's own elements. What it holds of HTML is shown as text. */
export function Answer({ text, isGrowing = false }: AnswerProps) {
  const [known, setKnown] = useState(NO_BLOCKS)
  const blocks = known.text === text ? known : cutBlocks(text, known)
  if (blocks !== known) setKnown(blocks)
  const texts = listBlocks(blocks)
  return (
    <GrowingContext value={isGrowing}>
      <div className={styles.answer}>
        {texts.map((block, at) => (
          // Blocks never change places.
          // oxlint-disable-next-line react/no-array-index-key
          <Block key={at} text={block} />
        ))}
      </div>
    </GrowingContext>
  )
}
