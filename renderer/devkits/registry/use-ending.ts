import { useQueryClient } from '@tanstack/react-query'

import type { HookError } from '../../foundation/backend/backend.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'

type Reads = readonly { key: readonly unknown[] }[]

/** Returns a function that reloads lists, and resolves once they are loaded. */
export function useReadAgain() {
  const client = useQueryClient()
  return (old: Reads) => Promise.all(old.map(({ key }) => client.invalidateQueries({ queryKey: key })))
}

interface Ending<Data> {
  /** The message for the member after a success. */
  says: string
  /** The queries that have to be reloaded. */
  old: Reads
  onDone(value: Data): void
  onError?(failure: HookError): unknown
}

/**
 * Handles the result of a change to the registry: notifies the member, and reloads everything that the change affects.
 */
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
      // The reason may be a change by another member, so the lists are reloaded as well.
      void readAgain(old)
      onError?.(failure)
    },
  })
}
