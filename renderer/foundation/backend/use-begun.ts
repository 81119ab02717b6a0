import { useState } from 'react'

import type { HookError } from './hook-error.ts'

/**
 * What a form has opened with, for `editNow`:
 *
 *   const { begun, noteRefusal } = useBegun({ name: channel.name })
 *   edit({ begun, wanted: { name } }, { onError: noteRefusal })
 *
 * Once the member has been told that a colleague was faster, the next try may replace what that one has written.
 */
export function useBegun<Fields extends object>(opened: Fields) {
  const [begun, setBegun] = useState(opened)
  return {
    begun,
    /** For a form that stays open: the next edit begins with these. */
    begin: setBegun,
    noteRefusal({ error }: HookError): void {
      const { sign, data } = error.load
      if (sign === 'ChangedMeanwhileError') setBegun((before) => ({ ...before, ...data.now }))
    },
  }
}
