import { useQueryClient } from '@tanstack/react-query'

import type { HookError } from '../../foundation/backend/backend.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'

type Reads = readonly { key: readonly unknown[] }[]

/** Ends when everything that a screen shows of it is new. */
export function useReadAgain() {
  const client = useQueryClient()
  return (old: Reads) => Promise.all(old.map(({ key }) => client.invalidateQueries({ queryKey: key })))
}

interface Ending<Data> {
  /** For the member, once it is done. */
  says: string
  /** What the change makes old. */
  old: Reads
  onDone(value: Data): void
  onError?(failure: HookError): unknown
}

/** How a change of the registry ends: it is told, and what hangs on it is read again. */
export function useEnding() {
  const notify = useNotify()
  const readAgain = useReadAgain()
  return <Data>({ says, old, onDone, onError }: Ending<Data>) => ({
    onSuccess(value: Data) {
      notify.success(says, TOAST_MS)
      void readAgain(old)
      onDone(value)
    },
    onError(failure: HookError) {
      notify.failure(failure, TOAST_MS)
      // It may have been refused for what a colleague has changed meanwhile.
      void readAgain(old)
      onError?.(failure)
    },
  })
}
