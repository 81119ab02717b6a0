import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'

import { optional, record, text } from '../../../shared/core/codec.ts'
import { PersistentStateManager } from '../../foundation/page-utilities/page-utilities.tsx'

export const CRASH_ISSUE_PAGE_LOCAL_STORAGE_KEY = 'crash_issue_page_query'

const CrashIssuePageQueryCodec = record(
  { page: text, platforms: optional(text), sortBy: optional(text) },
  'CrashIssuePageQuery',
)

/** The default order and status of the issue list. */
export const defaultQuery = { sortBy: 'crashes:desc', status: 'active' }

const isDefaultQuery = (search: string): boolean => {
  const query = new URLSearchParams(search)
  const expected = Object.entries({ page: '1', ...defaultQuery })
  return (
    new Set(query.keys()).size === expected.length &&
    expected.every(([name, value]) => query.get(name) === value)
  )
}

/** Saves the filters, and restores them when the page opens without any. Both tabs share them. */
export function useRememberedQuery(isReady: boolean): void {
  const { pathname, search } = useLocation()
  const navigate = useNavigate()
  const isBegun = useRef(false)

  const remember = useEffectEvent(() => {
    const page = {
      localStorageKey: CRASH_ISSUE_PAGE_LOCAL_STORAGE_KEY,
      codec: CrashIssuePageQueryCodec,
      isDefaultQuery,
    }
    const replace = (address: string) => void navigate(address, { replace: true })
    if (isBegun.current) PersistentStateManager.setPersistentState(search, CRASH_ISSUE_PAGE_LOCAL_STORAGE_KEY)
    else PersistentStateManager.initiatePage({ ...page, search, pathname, replace })
    isBegun.current = true
  })
  useEffect(() => {
    if (isReady) remember()
  }, [search, isReady])
}
