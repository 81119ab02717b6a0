import { useMember } from '../../foundation/state/state.ts'
import { useNamespacesSidebar } from '../data/namespaces-sidebar.ts'
import { useQueryFeatureFlags } from '../data/tenant.ts'

/** The studios that a link may open: the member's own, and those shown in the rail. */
export function useReachableStudios() {
  const { user, namespace } = useMember()
  const home = user.namespace
  const { data: flags, isFetching } = useQueryFeatureFlags({ namespace: home })
  const hasStudios = flags?.kelvo_connect === true
  const { refetch } = useNamespacesSidebar({ homeNamespace: home, enabled: hasStudios })
  return {
    /** False while the studios load. Until then, no link is reported as leading nowhere. */
    isKnown: flags !== null || !isFetching,
    async isReachable(studio: string): Promise<boolean> {
      if (studio === home || studio === namespace) return true
      return hasStudios && ((await refetch())?.includes(studio) ?? false)
    },
  }
}
