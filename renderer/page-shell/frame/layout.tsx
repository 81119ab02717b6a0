/** The areas of the window while a member is signed in. */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './layout.module.css'
import { useFocusOnPage } from './use-focus-on-page.ts'

interface AreaProps {
  children?: ReactNode
  className?: string | undefined
}

/** The whole window: the rail on the left, and everything else beside it. */
export const Page = ({ children, className }: AreaProps) => (
  <div className={clsx(styles.page, className)}>{children}</div>
)

/** The column beside the rail: the top bar, with the page below it. */
export const PageContentSection = ({ children, className }: AreaProps) => (
  <div className={clsx(styles.pageContentSection, className)}>{children}</div>
)

interface PageContainerProps extends AreaProps {
  /** Covers the sidebar and the page, which can't be used until it closes. */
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

/** The area in which the screens of the open game appear. */
export const PageContent = ({ children, className }: AreaProps) => (
  <div ref={useFocusOnPage()} tabIndex={-1} className={clsx(styles.pageContent, className)}>
    {children}
  </div>
)
