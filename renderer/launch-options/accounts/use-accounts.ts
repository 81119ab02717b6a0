import { useAtomValue } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback, useEffect, useState } from 'react'

import type { Result } from '../../../shared/core/result.ts'
import { useMember } from '../../foundation/state/state.ts'
import { makeAccountStore } from './account-store.ts'
import type { AccountChange, Accounts } from './accounts.ts'

/** Dropped when the member signs out, together with the accounts that it holds in memory. */
const storeAtom = atomWithLazy(makeAccountStore)

/** The member's accounts in this studio. Null until they are loaded. */
export function useAccounts(namespace: string) {
  const store = useAtomValue(storeAtom)
  const { userId } = useMember().user
  const [stored, setStored] = useState<Result<unknown, Accounts> | null>(null)

  useEffect(() => {
    let isCurrent = true
    void store.read({ userId, namespace }).then((found) => isCurrent && setStored(found))
    return () => {
      isCurrent = false
    }
  }, [store, userId, namespace])

  /** Returns the accounts as they are stored afterwards. */
  const change = useCallback(
    async (next: AccountChange) => {
      const found = await store.change({ userId, namespace }, next)
      setStored(found)
      return found
    },
    [store, userId, namespace],
  )
  return { stored, change }
}
