/*
 * Draws one block out of several choices, with a header and with content that is mounted only
 * while the block is active. The owner holds the choice, and composes the blocks from the parts
 * attached to Collapsible.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { clickByKey } from '../click-by-key.ts'
import styles from './collapsible.module.css'
import { TypographyStyles } from '../texts/typography.ts'

interface PartProps {
  children?: ReactNode
  className?: string
}

interface CollapsibleProps {
  active: boolean
  /** Called on a click anywhere in the block, which is one of several choices. */
  onClick?(): void
  header: ReactNode
  content: ReactNode
  className?: string
}

/**
 * A click on the header bubbles to the outer div, which has the only onClick. Content loses its
 * state when active turns false.
 */
export function Collapsible({ active, onClick, header, content, className }: CollapsibleProps) {
  return (
    <div
      className={clsx(styles.collapsible, active && styles.active, className)}
      onClick={onClick && (() => onClick())}
    >
      {header}
      {active && content}
    </div>
  )
}

/**
 * A div with the button role gets no clicks from the keyboard by itself, hence the key handler. A
 * title wins over children.
 */
const Header = ({ title, children, className }: PartProps & { title?: ReactNode }) => (
  <div
    role="button"
    tabIndex={0}
    className={clsx(styles.collapsibleHeader, className)}
    onKeyDown={clickByKey}
  >
    {title ? <HeaderTitle>{title}</HeaderTitle> : children}
  </div>
)

const HeaderTitle = ({ children, className }: PartProps) => (
  <div className={clsx(styles.collapsibleTitle, TypographyStyles.boldP2, className)}>{children}</div>
)

const Content = ({ children, className }: PartProps) => (
  <div className={clsx(styles.collapsibleContent, className)}>{children}</div>
)

Collapsible.Header = Header
Collapsible.HeaderTitle = HeaderTitle
Collapsible.Content = Content
