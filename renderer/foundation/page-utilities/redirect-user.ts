import { useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'

import { getSearchQueryStringValue } from '../../../shared/text/query.ts'

/** Names the member for whom a link into the web console was opened. */
export const CURRENT_REDIRECT_USER_QUERY = 'currentRedirectUser'

/** Signs out a member who follows a link that was made for another one, and comes back afterwards. */
export function useCheckCurrentRedirectUser({ userId }: { userId: string }): void {
  const { pathname, search } = useLocation()
  const navigate = useNavigate()
  useEffect(() => {
    const invited = getSearchQueryStringValue(CURRENT_REDIRECT_USER_QUERY, search)
    const isForAnother = pathname.startsWith('/admin/namespace') && invited !== '' && invited !== userId
    if (isForAnother && !pathname.includes('/logout')) void navigate(`/logout?redirect=${pathname}`)
    // Only another member makes a new question of it.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [userId])
}
