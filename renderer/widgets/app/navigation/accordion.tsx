/*
 * Draws a stack of items, each with a header and a body that opens below it. No state is held
 * here: the owner passes open, is told through onClick when a header is pressed, and has to render
 * again with the new value.
 */
import clsx from 'clsx'
import type { CSSProperties, ReactNode } from 'react'

import { ArrowDownIcon } from '../../../icons/core/core-icons.ts'
import styles from './accordion.module.css'

interface ShellProps {
  children?: ReactNode
  className?: string
  style?: CSSProperties
}

const Shell = ({ children, className, style }: ShellProps) => (
  <div className={clsx(styles.shell, className)} style={style}>
    {children}
  </div>
)

interface ItemProps {
  open: boolean
  /** Without it, members cannot open or close the item. */
  onClick?(): void
  header: ReactNode
  body: ReactNode
  className?: string
  style?: CSSProperties
  headerClassName?: string
  headerStyle?: CSSProperties
  bodyClassName?: string
  bodyStyle?: CSSProperties
}

/**
 * The body is rendered even when the item is closed; only the open class differs, so hiding it is
 * up to the stylesheet, and the body keeps its state. With onClick the header is a real button
 * that reports aria-expanded; without it, a plain div with a dimmed caret that cannot take focus.
 */
function Item(props: ItemProps) {
  const { open, onClick, header, body } = props
  const headerProps = {
    className: clsx(styles.header, onClick && styles.clickable, props.headerClassName),
    style: props.headerStyle,
  }
  const headerContent = (
    <>
      <span className={styles.content}>{header}</span>
      <ArrowDownIcon
        size={16}
        isUseDefaultColor={false}
        className={clsx(styles.caret, !onClick && styles.dimmed)}
      />
    </>
  )
  return (
    <div className={clsx(styles.item, open && styles.open, props.className)} style={props.style}>
      {onClick ? (
        <button type="button" aria-expanded={open} {...headerProps} onClick={() => onClick()}>
          {headerContent}
        </button>
      ) : (
        <div {...headerProps}>{headerContent}</div>
      )}
      <div className={clsx(styles.body, props.bodyClassName)} style={props.bodyStyle}>
        <div className={styles.inner}>{body}</div>
      </div>
    </div>
  )
}

/** A stack of items that can be opened. The owner decides which ones are open. */
export const Accordion = { Shell, Item }
