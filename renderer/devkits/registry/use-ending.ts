import { useQueryClient } from '@tanstack/react-query'

import type { HookError } from '../../foundation/backend/backend.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'

type Reads = readonly { key: readonly unknown[] }[]

/** Resolves once the lists on the screen were read again. */
export function useReadAgain() {
  const client = useQueryClient()
  return (old: Reads) => Promise.all(old.map(({ key }) => client.invalidateQueries({ queryKey: key })))
}

interface Ending<Data> {
  /** The message for the member. */
  says: string
  /** The queries that have to be read again. */
  old: Reads
  onDone(value: Data): void
  onError?(failure: HookError): unknown
}

/** Ends a change of the registry: tells the member, and reads again what the change affects. */
export function useRegistryEnding() {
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
      // The reason may be a change by a colleague, so the lists are read again as well.
      void readAgain(old)
      onError?.(failure)
    },
  })
}
