import {
  fetchJoinedNamespaceList,
  fetchNamespacesInvitationList,
} from '../../../shared/api/invitations/operations.ts'
import { cachedQuery, once } from '../../foundation/backend/backend.ts'

const options = { outlives: true, refetchOnWindowFocus: true }

/** The studios that have invited the member. */
export const useNamespacesInvitationList = cachedQuery(
  'namespacesInvitationList',
  once(fetchNamespacesInvitationList),
  options,
)

/** The other studios in which the member works. */
export const useJoinedNamespaceList = cachedQuery(
  'joinedNamespaceList',
  once(fetchJoinedNamespaceList),
  options,
)
