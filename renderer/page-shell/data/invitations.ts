import { fetchNamespacesInvitationList } from '../../../shared/api/invitations/operations.ts'
import { cachedQuery, once } from '../../foundation/backend/backend.ts'

/** The studios that have invited the member. */
export const useNamespacesInvitationList = cachedQuery(
  'namespacesInvitationList',
  once(fetchNamespacesInvitationList),
  { outlives: true, refetchOnWindowFocus: true },
)
