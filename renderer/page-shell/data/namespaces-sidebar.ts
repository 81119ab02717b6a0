/** The studios that a member can switch between. */
import { fetchGamesList } from '../../../shared/api/games/operations.ts'
import type { Game } from '../../../shared/api/games/records.ts'
import type { Namespace } from '../../../shared/api/invitations/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { useJoinedNamespaceList, useNamespacesInvitationList } from './invitations.ts'
import { useUserNamespacesConfig } from './users.ts'

/** The home namespace of members who have no studio of their own. */
export const GUEST_NAMESPACE = 'guest'

interface Known {
  joined: readonly string[] | undefined
  pinned: readonly string[] | null | undefined
  invitations: readonly Namespace[] | undefined
}

/** Pins of studios that the member has left remain stored, so they are filtered out here. */
const listPinned = ({ joined = [], pinned }: Known): string[] =>
  (pinned ?? []).filter((namespace) => joined.includes(namespace))

/** Sorted by the time of the invitation. Returns undefined until that is known. */
export function listShown(known: Known): string[] | undefined {
  const pinned = listPinned(known)
  const accepted = known.invitations
    ?.filter(({ status, externalNamespace }) => status === 'ACCEPTED' && pinned.includes(externalNamespace))
    .sort((a, b) => Date.parse(a.created_at) - Date.parse(b.created_at))
  return accepted && [...new Set(accepted.map(({ externalNamespace }) => externalNamespace))]
}

/** The first game of each namespace. Namespaces without games, and those that can't be loaded, are left out. */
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

/** The member's studios, as shown in the rail. */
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
    /** Loads everything again and returns the current studios. */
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
