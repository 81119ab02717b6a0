import type { ReactNode } from 'react'

import { isTooLong } from '../../../shared/request/failures.ts'
import { openOutside } from '../../foundation/helpers/helpers.ts'
import { useFileContent } from '../../page-shell/data/replies/files.ts'
import { Button, EmptyState } from '../../widgets/screen/screen.ts'
import { describeSource, useSource } from './tab-state.tsx'
import type { TabState } from './tab-state.tsx'

interface SentFile {
  /** Whether there is something to download. */
  isThere: boolean
  tab: TabState
}

/** A text file that the game has sent along with its crash. One that is too long to read here can still be saved. */
export function useSentFile(fileUrl: string, label: string, show: (text: string) => ReactNode): SentFile {
  const file = useSource(useFileContent(), { fileUrl })
  if (!file.error || !isTooLong(file.error)) {
    const tab = describeSource(file, label, (text) => ({ phase: 'ready', content: show(text) }))
    return { isThere: !file.error, tab }
  }
  const content = (
    <EmptyState
      title={`${label} is too long to be shown here`}
      action={
        <Button buttonVariant="secondary" buttonSize="small" onClick={() => openOutside(fileUrl)}>
          Download {label}
        </Button>
      }
    />
  )
  return { isThere: true, tab: { phase: 'ready', content } }
}
