/*
 * Draws a card from up to three parts, with the body in the middle. A header or footer brings its
 * own divider, so a missing part leaves no line behind.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './card.module.css'
import { LineDivider } from './line-divider.tsx'

interface CardProps {
  className?: string
  header?: ReactNode
  /** A plain heading, for a card without a `header`. */
  headerTitle?: string
  body?: ReactNode
  footer?: ReactNode
  headerClassName?: string
  bodyClassName?: string
  footerClassName?: string
}

export function Card(props: CardProps) {
  const { className, header, headerTitle, body, footer } = props
  // A `header` of null or undefined gives way to `headerTitle`. If that is missing or empty too,
  // the value is falsy and neither the header nor its divider is drawn.
  const head = header ?? (headerTitle && <h3 className={styles.title}>{headerTitle}</h3>)
  return (
    <div className={clsx(styles.card, className)}>
      {head && (
        <>
          <div className={clsx(styles.header, props.headerClassName)}>{head}</div>
          <LineDivider />
        </>
      )}
      <div className={clsx(styles.body, props.bodyClassName)}>{body}</div>
      {footer && (
        <>
          <LineDivider />
          <div className={clsx(styles.footer, props.footerClassName)}>{footer}</div>
        </>
      )}
    </div>
  )
}
