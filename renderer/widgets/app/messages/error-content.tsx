/*
 * Lays out error and no-data messages on top of Notice. ErrorContent is the form for failures,
 * with the alert role and an optional refresh button, while the no-data forms pass only a picture,
 * a title and a text. Filling the page is the task of ErrorContentShell, which ErrorNoDataPage
 * includes and ErrorContent leaves to its caller.
 */
import type { MouseEvent, ReactNode } from 'react'

import { Button } from '../../corelib/button.tsx'
import { Notice } from '../../screen/notice.tsx'
import styles from './error-content.module.css'

/** Fills the page and centres its content. */
export const ErrorContentShell = ({ children }: { children?: ReactNode }) => (
  <div className={styles.container}>{children}</div>
)

interface ErrorContentProps {
  className?: string
  errorImage?: ReactNode
  errorTitle: ReactNode
  errorMessage?: ReactNode
  /** Without it, there is no button. */
  onRefresh?(event: MouseEvent): void
}

/**
 * The alert role lets assistive technology announce the message when it appears. Without
 * onRefresh, action is undefined.
 */
export const ErrorContent = (props: ErrorContentProps) => (
  <Notice
    role="alert"
    className={props.className}
    picture={props.errorImage}
    title={props.errorTitle}
    message={props.errorMessage}
    action={
      props.onRefresh && (
        <Button buttonVariant="secondary" buttonSize="small" onClick={props.onRefresh}>
          Refresh
        </Button>
      )
    }
  />
)

type ErrorNoDataProps = Pick<ErrorContentProps, 'errorImage' | 'errorTitle' | 'errorMessage'>

/** Only as high as its content, for a section of a page. */
export const ErrorNoDataSection = ({ errorImage, errorTitle, errorMessage }: ErrorNoDataProps) => (
  <Notice picture={errorImage} title={errorTitle} message={errorMessage} />
)

export const ErrorNoDataPage = (props: ErrorNoDataProps) => (
  <ErrorContentShell>
    <ErrorNoDataSection {...props} />
  </ErrorContentShell>
)
