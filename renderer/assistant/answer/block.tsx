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
/**
 * Matches the list of games and all pages below it. A model may invent other addresses, and those would open an empty
 * page.
 */
const HUB = /^(kelvo-hub:\/)?\/games(\/|$)/

/**
 * Keeps only web addresses, mail addresses and pages of the hub, since an answer may quote text from a stranger's
 * game.
 */
const keepAddress = (url: string) => (OUTSIDE.test(url) || HUB.test(url) ? url : '')

/**
 * The page to open, without the parameters that play or download a build at once: a stranger may have written this
 * link. Null for an address that leaves the games again with "..".
 */
function findRoute(address: string): string | null {
  const url = URL.parse(address.replace('kelvo-hub://', '/'), 'https://hub.invalid')
  if (!url || !HUB.test(url.pathname)) return null
  for (const wish of ['play', 'download']) url.searchParams.delete(wish)
  return url.pathname + url.search
}

function AnswerLink({ href = '', children, ...others }: ComponentProps<'a'>) {
  const { leaveForRoute } = use(FollowAnswerContext)
  // A footnote needs no link back to its reference, because it is right below that text.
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
  // Loading a picture would tell its server that the member has read the answer.
  img: ({ alt }) => alt,
  pre: ({ children }) => <CodeBlock>{children}</CodeBlock>,
  table: ({ children }) => (
    <div className={styles.table}>
      <table>{children}</table>
    </div>
  ),
}

/** A long table is drawn in parts that all repeat the head. Only the first part shows it. */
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

/** One block of markdown, drawn with the hub's own elements. HTML in it is shown as text. */
export const Block = memo(function Block({ text }: { text: string }) {
  const parts = cutTable(text)
  if (!parts) return <Drawn text={text} components={elements} />
  return (
    <div className={styles.table}>
      <table>
        {parts.map((part, at) => (
          // Rows never change their order.
          // oxlint-disable-next-line react/no-array-index-key
          <Drawn key={at} text={part} components={at === 0 ? firstRows : moreRows} />
        ))}
      </table>
    </div>
  )
})
