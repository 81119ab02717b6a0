import { useEffect, useState } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import { ToastNotificationSuite, UNTIL_CLOSED_MS } from '../../foundation/overlay/overlay.ts'
import { Button, ButtonVariant } from '../../widgets/screen/screen.ts'
import { describeUploadFailure, explainUploadFailure, hasLongLog } from '../engine/describe-failure.ts'
import type { UploadFailure } from '../engine/upload-records.ts'
import { UploadFailedDialog } from './state-dialog.tsx'

/** An event, because messages also return after a forced sign-out, when a new page has replaced the old dialog. */
const details = new BaseAppEvent<{ open: UploadFailure }>()

/** Tells the member on any page why an upload has failed. A long log opens in a dialog. */
export function useFailureNotice() {
  const toasts = ToastNotificationSuite.use()
  const [opened, setOpened] = useState<UploadFailure | null>(null)
  useEffect(() => details.subscribe('open', setOpened), [])

  function show(failure: UploadFailure): void {
    const text = describeUploadFailure(failure)
    if (!text) return
    const content = hasLongLog(failure) ? (
      <>
        {text}{' '}
        <Button buttonVariant={ButtonVariant.link} onClick={() => details.emit('open', failure)}>
          Show details
        </Button>
      </>
    ) : (
      text
    )
    const type = ToastNotificationSuite.Type.negative
    toasts?.add({ content, type, enableCloseIcon: true, timeOut: UNTIL_CLOSED_MS })
  }
  return {
    show,
    details: opened && (
      <UploadFailedDialog text={explainUploadFailure(opened)} onClose={() => setOpened(null)} />
    ),
  }
}
