import { useEffect } from 'react'

import { useNotify } from '../foundation/overlay/overlay.ts'
import { buildAttachmentProxy } from '../foundation/proxies/proxies.ts'
import { t } from '../texts/texts.ts'

/** Shows whether saving a build's attached file has worked, no matter which screen has started it. */
export function SavedFileNotices(): null {
  const notify = useNotify()
  useEffect(() => {
    const stops = [
      buildAttachmentProxy.saveSuccessfully(() => notify.success(t('AppComponent.build.fileSaved'))),
      buildAttachmentProxy.error(() => notify.warn('The file could not be saved')),
    ]
    return () => stops.forEach((stop) => stop())
  }, [notify])
  return null
}
