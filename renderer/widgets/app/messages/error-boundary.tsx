/*
 * Catches errors thrown while the tree below it renders and puts a titled frame in its place.
 * React calls getDerivedStateFromError, which switches the state, and componentDidCatch, which
 * logs the error and tells the owner. Nothing sets the state back, so the children return only
 * after a relaunch or a remount.
 */
import { Component } from 'react'
import type { ErrorInfo, MouseEvent, ReactNode } from 'react'

import { fileLogger } from '../../../foundation/logging/page-logger.ts'
import { ActionAppProxy } from '../../../foundation/proxies/proxies.ts'
import { ErrorGeneralIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import { ErrorContent, ErrorContentShell } from './error-content.tsx'
import { FrameWithTitleBar } from '../frame/frame.tsx'
import { Spinner } from '../waiting/spinner.tsx'

interface ErrorBoundaryProps {
  onError?(failure: { error: unknown; info: ErrorInfo }): void
  isLoading?: boolean
  /** Shown in the title bar. */
  version?: string
  children?: ReactNode
}

/** Replaces a page that fails to render. Members can only reload it. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasError: boolean }> {
  override state = { hasError: false }

  /**
   * Must stay free of side effects, as React may call it more than once for one error.
   */
  static getDerivedStateFromError = () => ({ hasError: true })

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    fileLogger({ scope: 'ErrorBoundary', type: 'error', message: { error, info } })
    // Comes after the logging, so the record exists even if the owner's callback throws.
    this.props.onError?.({ error, info })
  }

  override render(): ReactNode {
    const { children, isLoading, version } = this.props
    if (!this.state.hasError) return children
    // isLoading is read from the current props, so a boundary that has already failed moves from
    // spinner to failure panel when the owner turns it off.
    return <FrameWithTitleBar version={version}>{isLoading ? <Waiting /> : <Failure />}</FrameWithTitleBar>
  }
}

const Waiting = () => (
  <ErrorContentShell>
    <Spinner />
  </ErrorContentShell>
)

function Failure() {
  function reload(event: MouseEvent) {
    event.preventDefault()
    void ActionAppProxy.relaunch()
  }
  return (
    <ErrorContentShell>
      <ErrorContent
        errorImage={<ErrorGeneralIcon role="img" aria-label="image error" />}
        errorTitle={t('common.unknownError')}
        errorMessage={t('common.unknownErrorMessage')}
        onRefresh={reload}
      />
    </ErrorContentShell>
  )
}
