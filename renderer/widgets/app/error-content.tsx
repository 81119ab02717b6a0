/*
 * Renders failure and empty states as plain components without state of their own. ErrorContent is
 * announced as an alert and can offer a button to refresh, while the two exported no-data variants
 * wrap the same NoData body in different outer classes. ErrorContentShell supplies the container
 * alone, for a caller that brings its own content.
 */
import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'

import { ButtonStyles } from './button-styles.ts'
import styles from './error-content.module.css'

export const ErrorContentShell = ({ children }: { children?: ReactNode }) => (
  <div className={styles.container}>{children}</div>
)

interface ErrorContentProps {
  className?: string
  errorImage?: ReactNode
  errorTitle: ReactNode
  errorMessage?: ReactNode
  /** Without it there is no button. */
  onRefresh?(event: MouseEvent): void
}

/**
 * An absent or empty errorMessage leaves out its paragraph, so no empty element is rendered. The
 * image comes first and has no wrapper here, unlike in NoData.
 */
export function ErrorContent({
  className,
  errorImage,
  errorTitle,
  errorMessage,
  onRefresh,
}: ErrorContentProps) {
  return (
    <div className={clsx(styles.errorContent, className)} role="alert">
      {errorImage}
      <div className={styles.content}>
        <h2 className={styles.title}>{errorTitle}</h2>
        {errorMessage && <p className={styles.message}>{errorMessage}</p>}
      </div>
      {onRefresh && (
        <button
          type="button"
          className={clsx(ButtonStyles.button, ButtonStyles.secondary, styles.refreshButton)}
          onClick={onRefresh}
        >
          Refresh
        </button>
      )}
    </div>
  )
}

type ErrorNoDataProps = Pick<ErrorContentProps, 'errorImage' | 'errorTitle' | 'errorMessage'>

/** Fills its page. */
export const ErrorNoDataPage = (props: ErrorNoDataProps) => (
  <div className={styles.container}>
    <NoData {...props} />
  </div>
)

/** As high as its content, for one section of a page. */
export const ErrorNoDataSection = (props: ErrorNoDataProps) => (
  <div className={styles.section}>
    <NoData {...props} />
  </div>
)

/**
 * Declared below its users, which works because they look it up when they render, after the module
 * has run. It has no alert role, so empty data is not announced as a failure.
 */
const NoData = ({ errorImage, errorTitle, errorMessage }: ErrorNoDataProps) => (
  <div className={styles.errorContentNoData}>
    <div className={styles.imgNoData}>{errorImage}</div>
    <h2 className={styles.title}>{errorTitle}</h2>
    {errorMessage && <p className={styles.message}>{errorMessage}</p>}
  </div>
)
