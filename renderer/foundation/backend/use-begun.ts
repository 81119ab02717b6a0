import { useState } from 'react'

import type { HookError } from './hook-error.ts'

/**
 * The fields as they were when the form opened, for `editNow`:
 *
 *   const { begun, noteRefusal } = useBegun({ name: channel.name })
 *   edit({ begun, wanted: { name } }, { onError: noteRefusal })
 *
 * Once the member has seen that a colleague changed a field first, the next try may replace that change.
 */
export function useBegun<Fields extends object>(opened: Fields) {
  const [begun, setBegun] = useState(opened)
  return {
    begun,
    /** For a form that stays open after saving: the next edit starts from these fields. */
    begin: setBegun,
    noteRefusal({ error }: HookError): void {
      const { sign, data } = error.load
      if (sign === 'ChangedMeanwhileError') setBegun((before) => ({ ...before, ...data.now }))
    },
  }
}
