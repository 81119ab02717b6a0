import { memo, use, useState } from 'react'
import type { ComponentProps } from 'react'
import Markdown from 'react-markdown'
import type { Components } from 'react-markdown'
import { Link } from 'react-router'
import remarkGfm from 'remark-gfm'

import styles from './answer.module.css'
import { cutBlocks, isCodeOpen, listBlocks, NO_BLOCKS } from './blocks.ts'
import { CodeBlock, GrowthContext } from './code-block.tsx'
import type { Growth } from './code-block.tsx'
import { FollowAnswerContext } from './follow-answer.ts'

const OUTSIDE = /^(https?:|mailto:)/
const HUB = /^(kelvo-hub:\/)?\//

/** Nothing else can be followed: an answer may hold what a stranger's game has reported. */
const keepAddress = (url: string) => (OUTSIDE.test(url) || HUB.test(url) ? url : '')

function AnswerLink({ href = '', children, ...others }: ComponentProps<'a'>) {
  const { leaveForRoute } = use(FollowAnswerContext)
  // Footnotes stand right below their text: nothing leads there or back.
  if ('data-footnote-backref' in others) return null
  if (OUTSIDE.test(href)) {
    return (
      <a href={href} target="_blank" rel="noreferrer">
        {children}
      </a>
    )
  }
  if (href === '') return children
  return (
    <Link to={href.replace('kelvo-hub://', '/')} onClick={leaveForRoute}>
      {children}
    </Link>
  )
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

const whole: Growth = { isGrowing: false, isOpen: false }
const settled: Growth = { isGrowing: true, isOpen: false }
const open: Growth = { isGrowing: true, isOpen: true }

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
  const growthOf = (block: string, at: number) => {
    if (!isGrowing) return whole
    return at === texts.length - 1 && isCodeOpen(block) ? open : settled
  }
  return (
    <div className={styles.answer}>
      {texts.map((block, at) => (
        // Blocks never change places.
        // oxlint-disable-next-line react/no-array-index-key
        <GrowthContext key={at} value={growthOf(block, at)}>
          <Block text={block} />
        </GrowthContext>
      ))}
    </div>
  )
}
