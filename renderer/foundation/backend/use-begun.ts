import { useState } from 'react'

import { describeChange } from './hook-error.ts'
import type { HookError } from './hook-error.ts'

/**
 * What a form has opened with, for `editNow`:
 *
 *   const { begun, noteRefusal } = useBegun({ name: channel.name })
 *   edit({ begun, wanted: { name } }, { onError: noteRefusal })
 *
 * Once the member has been told what a colleague has done, the next try counts from what the page shows by then.
 */
export function useBegun<Fields>(shown: Fields) {
  const [opened, setOpened] = useState<{ fields: Fields } | null>({ fields: shown })
  return {
    begun: opened ? opened.fields : shown,
    noteRefusal(error: HookError): void {
      if (describeChange(error)) setOpened(null)
    },
  }
}
