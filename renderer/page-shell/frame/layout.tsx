/** The areas of the signed-in window, from the rail to the routed page. */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './layout.module.css'
import { useFocusOnPage } from './use-focus-on-page.ts'

interface AreaProps {
  children?: ReactNode
  className?: string | undefined
}

/** The whole window: the rail, and beside it everything else. */
export const Page = ({ children, className }: AreaProps) => (
  <div className={clsx(styles.page, className)}>{children}</div>
)

/** The column beside the rail: the top bar, and below it the page. */
export const PageContentSection = ({ children, className }: AreaProps) => (
  <div className={clsx(styles.pageContentSection, className)}>{children}</div>
)

interface PageContainerProps extends AreaProps {
  /** Lies over the sidebar and the page, with which nothing can be done meanwhile. */
  cover?: ReactNode
}

/** The row below the top bar: the sidebar and the page. */
export const PageContainer = ({ children, cover, className }: PageContainerProps) => (
  <div className={clsx(styles.pageContainer, className)}>
    <div className={styles.covered} inert={Boolean(cover)}>
      {children}
    </div>
    {cover}
  </div>
)

/** Where a screen of the open game is drawn. */
export const PageContent = ({ children, className }: AreaProps) => (
  <div ref={useFocusOnPage()} tabIndex={-1} className={clsx(styles.pageContent, className)}>
    {children}
  </div>
)
