import { atom, useAtom } from 'jotai'
import { useCallback } from 'react'

import type { LinkAccountResources } from '../../../../shared/api/linked-accounts/records.ts'
import { CurrentUser } from '../current-user.tsx'

const linkedAccountAtom = atom<{ userId: string; resources: LinkAccountResources | null } | null>(null)

/**
 * What the member's linked Jira account may reach, null until fetched. It belongs to the member for whom it was
 * fetched: signing out does not reload the page, so the next member must not find it here, not even by an answer
 * that comes late.
 */
export function useLinkedAccountResources() {
  const userId = CurrentUser.useBorrowFromContext()?.userId ?? ''
  const [kept, setKept] = useAtom(linkedAccountAtom)
  const setResources = useCallback(
    (resources: LinkAccountResources | null) => setKept({ userId, resources }),
    [setKept, userId],
  )
  return [kept?.userId === userId ? kept.resources : null, setResources] as const
}
