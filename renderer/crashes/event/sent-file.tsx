import type { ReactNode } from 'react'

import { isTooLong } from '../../../shared/request/failures.ts'
import { openOutside } from '../../foundation/helpers/helpers.ts'
import { useFileContent } from '../../page-shell/data/replies/files.ts'
import { Button, EmptyState } from '../../widgets/screen/screen.ts'
import { describeTabSource, useSource } from './tab-state.tsx'
import type { TabState } from './tab-state.tsx'

interface SentFile {
  /** Whether the file can be downloaded. */
  isThere: boolean
  tab: TabState
}

interface UnshownFileProps {
  fileUrl: string
  label: string
  reason: string
}

/** Shown instead of a file that the page can't display. It offers the download. */
export const UnshownFile = ({ fileUrl, label, reason }: UnshownFileProps) => (
  <EmptyState
    title={reason}
    action={
      <Button buttonVariant="secondary" buttonSize="small" onClick={() => openOutside(fileUrl)}>
        Download {label}
      </Button>
    }
  />
)

/** Loads and shows a text file that was sent with the crash. If the file is too long to show, it can be downloaded. */
export function useSentFile(fileUrl: string, label: string, show: (text: string) => ReactNode): SentFile {
  const file = useSource(useFileContent(), { fileUrl })
  if (!file.error || !isTooLong(file.error)) {
    const tab = describeTabSource(file, label, (text) => ({ phase: 'ready', content: show(text) }))
    return { isThere: !file.error, tab }
  }
  const reason = `${label} is too long to be shown here`
  const content = <UnshownFile fileUrl={fileUrl} label={label} reason={reason} />
  return { isThere: true, tab: { phase: 'ready', content } }
}
