/*
 * Turns a caught value of any type into a translated title and message, shown as an alert or as a
 * single line. `getFailureKind` sorts the error, and that kind selects both texts. `CommonError`
 * does this lookup and hands finished texts to `FailureNotice`, which callers with their own
 * wording can use directly. Translating a service error code from the backend is a separate path
 * that does not depend on the kind.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { extractServiceErrorCode } from '../../../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { translateServiceError } from '../../../foundation/service-errors/service-errors.ts'
import { NotificationErrorIcon } from '../../../icons/app/app-icons.ts'
import { RichText, t } from '../../../texts/texts.ts'
import { Notice } from '../../screen/notice.tsx'
import styles from './common-error.module.css'
import { getCommonErrorTitle, getFailureKind, messageKeys } from './failure-kind.ts'

export { getCommonErrorTitle }

/** `label` is the name of the requested data, such as "Crash Log". */
export function getCommonFetchErrorMessage(error: unknown, label = ''): ReactNode {
  // The two kinds handled first have no entry in `messageKeys`. Their early returns also narrow
  // `kind`, without which the lookup at the end would not compile.
  const kind = getFailureKind(error)
  if (kind === 'decode') return t('common.decodeResponseFailed')
  if (kind === 'notFound') return <RichText i18nKey="common.dataNotFoundMessage" values={{ label }} />
  return t(messageKeys[kind])
}

/** Undefined for errors without an error code from the backend. */
export function getIAMErrorTranslation(error: ExtendedFetchErrors): string | undefined {
  const code = extractServiceErrorCode(error)
  return code === null ? undefined : translateServiceError(code)
}

export interface CommonErrorProps {
  error: unknown
  /**
   * Appears only in the message for data that was not found.
   */
  label?: string
  /** What the member can do about it, such as a link to retry. */
  handler?: ReactNode
  /** A single line without icon and title. */
  onlyMessage?: boolean
  className?: string
}

/**
 * Uses up `error` and `label` and passes the other props through unchanged, so a new layout option
 * needs no change here.
 */
export const CommonError = ({ error, label, ...props }: CommonErrorProps) => (
  <FailureNotice
    {...props}
    title={getCommonErrorTitle(error)}
    message={getCommonFetchErrorMessage(error, label)}
  />
)

interface FailureNoticeProps extends Omit<CommonErrorProps, 'error' | 'label'> {
  title: string
  message: ReactNode
}

export function FailureNotice({ title, message, handler, onlyMessage, className }: FailureNoticeProps) {
  // The short form drops `title` and has no alert role, so the message has to make sense without
  // its heading.
  if (onlyMessage) {
    return (
      <span className={clsx(styles.line, className)}>
        {message}
        {handler}
      </span>
    )
  }
  return (
    <Notice
      role="alert"
      className={className}
      picture={<NotificationErrorIcon role="img" aria-label="error" />}
      title={title}
      message={message}
      action={handler}
    />
  )
}
