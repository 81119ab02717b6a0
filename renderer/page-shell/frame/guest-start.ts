import { useLocation } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { GUEST_NAMESPACE, useNamespacesSidebar } from '../data/namespaces-sidebar.ts'
import { useHomeFeatureFlags } from '../data/tenant.ts'

/**
 * Returns the address to which a guest has to be redirected, or null. Guests have no studio of their own: they wait on
 * a page of theirs until a studio adds them.
 */
export function useStartOfGuest(): string | null {
  const home = useMember().user.namespace
  const isGuest = home === GUEST_NAMESPACE
  const { studio, isFetching } = useHomeFeatureFlags()
  const hasStudios = isGuest && studio.kelvo_connect === true
  const { namespacesSidebar = [], isLoading } = useNamespacesSidebar({
    homeNamespace: home,
    enabled: hasStudios,
  })
  const isWaiting = useLocation().pathname === menus.emptyNamespace
  const hasToWait = isGuest && namespacesSidebar.length === 0
  if (hasToWait === isWaiting || (isGuest && (isFetching || isLoading))) return null
  return hasToWait ? menus.emptyNamespace : '/'
}
