/** The studios between which a member moves. */
import { fetchGamesList } from '../../../shared/api/games/operations.ts'
import type { Game } from '../../../shared/api/games/records.ts'
import type { Namespace } from '../../../shared/api/invitations/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { useJoinedNamespaceList, useNamespacesInvitationList } from './invitations.ts'
import { useUserNamespacesConfig } from './users.ts'

/** The home of members who have no studio of their own. */
export const GUEST_NAMESPACE = 'guest'

interface Known {
  joined: readonly string[] | undefined
  pinned: readonly string[] | null | undefined
  invitations: readonly Namespace[] | undefined
}

/** Members leave a studio by themselves or are sent away, and its pin stays. */
const listPinned = ({ joined = [], pinned }: Known): string[] =>
  (pinned ?? []).filter((namespace) => joined.includes(namespace))

/** In the order in which they have invited the member; undefined until that is known. */
export function listShown(known: Known): string[] | undefined {
  const pinned = listPinned(known)
  const accepted = known.invitations
    ?.filter(({ status, externalNamespace }) => status === 'ACCEPTED' && pinned.includes(externalNamespace))
    .sort((a, b) => Date.parse(a.created_at) - Date.parse(b.created_at))
  return accepted && [...new Set(accepted.map(({ externalNamespace }) => externalNamespace))]
}

/** One game of each namespace that has any. One that does not answer has none, and keeps nobody out of the others. */
const useFirstGames = cachedQuery(
  'homeNamespaceAndPinnedNamespaceFirstGame',
  async ({ apiAsyncParam, namespaces }: Caller & { namespaces: readonly string[] }) => {
    const firstGames = new Map<string, Game>()
    const findFirst = async (namespace: string) => {
      const page = await retried(fetchGamesList)({ apiAsyncParam, namespace, limit: 1, offset: 0 })
      const [first] = isLeft(page) ? [] : page.right.data
      if (first) firstGames.set(namespace, first)
    }
    await Promise.all(namespaces.map(findFirst))
    return right(firstGames)
  },
  { outlives: true },
)

interface Asked {
  homeNamespace: string
  enabled?: boolean
}

/** What the rail shows of the member's studios. */
export function useNamespacesSidebar({ homeNamespace, enabled = true }: Asked) {
  const asked = { namespace: homeNamespace, enabled }
  const joined = useJoinedNamespaceList(asked)
  const config = useUserNamespacesConfig(asked)
  const invitations = useNamespacesInvitationList(asked)
  const known = {
    joined: joined.data?.data,
    pinned: config.data?.config.pinned_namespaces,
    invitations: invitations.data?.data,
  }
  const pinned = listPinned(known)
  const firstGames = useFirstGames({ namespaces: [homeNamespace, ...pinned], enabled: pinned.length > 0 })

  return {
    namespacesSidebar: listShown(known),
    homeAndPinnedNamespacesGames: firstGames.data,
    namespaceInvitationList: known.invitations,
    isLoading: joined.isLoading || config.isLoading,
    /** Gives the studios as they are now. */
    async refetch(): Promise<string[] | undefined> {
      const fresh = { joined: await joined.refetch(), config: await config.refetch() }
      const { data } = await invitations.refetch()
      return listShown({
        joined: fresh.joined.data?.data,
        pinned: fresh.config.data?.config.pinned_namespaces,
        invitations: data?.data,
      })
    },
  }
}
