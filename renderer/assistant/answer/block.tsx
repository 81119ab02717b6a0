import { memo, use } from 'react'
import type { ComponentProps } from 'react'
import Markdown from 'react-markdown'
import type { Components } from 'react-markdown'
import { Link } from 'react-router'
import remarkGfm from 'remark-gfm'

import styles from './answer.module.css'
import { cutTable } from './blocks.ts'
import { CodeBlock } from './code-block.tsx'
import { FollowAnswerContext } from './follow-answer.ts'

const OUTSIDE = /^(https?:|mailto:)/
/** The games and all that lies in them. Whatever else a model makes up would lead to an empty page. */
const HUB = /^(kelvo-hub:\/)?\/games(\/|$)/

/** Nothing else can be followed: an answer may hold what a stranger's game has reported. */
const keepAddress = (url: string) => (OUTSIDE.test(url) || HUB.test(url) ? url : '')

/**
 * Links that members share may play a build at once. Those in answers only lead there, since a stranger may have put them
 * in. Null for an address that leaves the games again with "..".
 */
function findRoute(address: string): string | null {
  const url = URL.parse(address.replace('kelvo-hub://', '/'), 'https://hub.invalid')
  if (!url || !HUB.test(url.pathname)) return null
  for (const wish of ['play', 'download']) url.searchParams.delete(wish)
  return url.pathname + url.search
}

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
  const route = href === '' ? null : findRoute(href)
  if (route === null) return children
  return (
    <Link to={route} onClick={leaveForRoute}>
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

/** Parts of one table. Only the first one shows the head that all of them have. */
const firstRows: Components = { ...elements, table: ({ children }) => children }
const moreRows: Components = { ...firstRows, thead: () => null }

const remarkPlugins = [remarkGfm]

const Drawn = memo(function Drawn({ text, components }: { text: string; components: Components }) {
  return (
    <Markdown components={components} urlTransform={keepAddress} remarkPlugins={remarkPlugins}>
      {text}
    </Markdown>
  )
})

/** One block of markdown, drawn by the hub's own elements. What it holds of HTML is shown as text. */
export const Block = memo(function Block({ text }: { text: string }) {
  const parts = cutTable(text)
  if (!parts) return <Drawn text={text} components={elements} />
  return (
    <div className={styles.table}>
      <table>
        {parts.map((part, at) => (
          // Rows never change places.
          // oxlint-disable-next-line react/no-array-index-key
          <Drawn key={at} text={part} components={at === 0 ? firstRows : moreRows} />
        ))}
      </table>
    </div>
  )
})
