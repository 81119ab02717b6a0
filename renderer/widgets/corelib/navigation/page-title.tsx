/*
 * Renders the header of a page: a trail of links, the title with its description, content at the
 * right, and content below. The title is the one fixed part; the wrappers of the others are left
 * out when they have no content.
 */
import clsx from 'clsx'
import { Fragment } from 'react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'

import { ChevronIcon } from '../../../icons/core/core-icons.ts'
import styles from './page-title.module.css'

interface PageTitleProps {
  /** May contain icons before and after the text. */
  title: ReactNode
  desc?: ReactNode
  right?: ReactNode
  /** Tabs, or other content that belongs to the title. */
  bottom?: ReactNode
  /** The pages above this one, starting with the topmost. */
  breadcrumbs?: readonly { to: string; label: ReactNode }[]
  className?: string
}

/**
 * `to` is the React key of a breadcrumb, so it must be unique within the list. A chevron precedes
 * every link except the first: three links get two chevrons, and none follows the last.
 */
export function PageTitle({ title, desc, right, bottom, breadcrumbs = [], className }: PageTitleProps) {
  // `spaced` applies only when there is no `bottom` content.
  return (
    <header className={clsx(styles.pageTitle, !bottom && styles.spaced, className)}>
      {breadcrumbs.length > 0 && (
        <nav aria-label="Breadcrumbs" className={styles.breadcrumbs}>
          {breadcrumbs.map(({ to, label }, index) => (
            <Fragment key={to}>
              {index > 0 && <ChevronIcon iconDirection="right" size={20} useDefaultColor={false} />}
              <Link to={to}>{label}</Link>
            </Fragment>
          ))}
        </nav>
      )}
      <div className={styles.line}>
        <div className={styles.texts}>
          <h1 className={styles.title}>{title}</h1>
          {desc && <p className={styles.description}>{desc}</p>}
        </div>
        {right && <div className={styles.right}>{right}</div>}
      </div>
      {bottom && <div className={styles.bottom}>{bottom}</div>}
    </header>
  )
}
