import type { ReactNode } from 'react'

import { useAskAgain } from '../../foundation/backend/backend.ts'
import { EmptyDataIcon, NotificationErrorIcon } from '../../icons/app/app-icons.ts'
import { Button } from '../corelib/button.tsx'
import { getCommonErrorTitle, getCommonFetchErrorMessage } from '../corelib/messages/common-error.tsx'
import { ThreeDotsLoading } from '../corelib/waiting/three-dots-loading.tsx'
import { Notice } from './notice.tsx'

/** Three dots where the content will appear. */
export const LoadingState = ({ message }: { message?: ReactNode }) => (
  <Notice picture={<ThreeDotsLoading />} message={message} role="status" />
)

interface EmptyStateProps {
  /** One sentence. */
  title: ReactNode
  message?: ReactNode
  /** Only for members who can do something about it. */
  action?: ReactNode
  /** Replaces the three outlined blocks. */
  picture?: ReactNode
  className?: string
}

export const EmptyState = ({ picture = <EmptyDataIcon />, ...texts }: EmptyStateProps) => (
  <Notice {...texts} picture={picture} />
)

interface FailedStateProps {
  /** The error. It provides the title and message that are not given. */
  error?: unknown
  /** What could not be loaded, such as "Crash Log". */
  label?: string
  title?: ReactNode
  message?: ReactNode
  /** Leave it out when a retry cannot help. */
  onRefresh?(): void
  /** Another button beside "Refresh". */
  action?: ReactNode
}

export function FailedState({ error, label, title, message, onRefresh, action }: FailedStateProps) {
  const askAgain = useAskAgain()
  const heading = title ?? getCommonErrorTitle(error)
  const details = message ?? (title ? undefined : getCommonFetchErrorMessage(error, label))
  return (
    <Notice
      role="alert"
      picture={<NotificationErrorIcon />}
      title={heading}
      // Some errors have no details, only a title.
      message={details === heading ? undefined : details}
      action={
        (onRefresh || action) && (
          <>
            {onRefresh && (
              <Button
                buttonVariant="secondary"
                buttonSize="small"
                onClick={() => {
                  onRefresh()
                  askAgain()
                }}
              >
                Refresh
              </Button>
            )}
            {action}
          </>
        )
      }
    />
  )
}
