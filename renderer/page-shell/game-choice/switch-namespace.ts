import { getSelectedNamespaceRoles } from '../../foundation/roles/roles.ts'
import { AppStateSessionHelper, useAppStateContainer } from '../../foundation/state/state.ts'
import { useArrival } from '../hooks/use-arrival.ts'
import { lastOpenGamePath } from './last-open-games.ts'

/** Opens another of the member's studios, with the game that they had open there last unless another page is named. */
export function useSwitchNamespace() {
  const container = useAppStateContainer()
  const arriveAt = useArrival()
  return async (namespace: string, page = lastOpenGamePath(namespace)): Promise<void> => {
    const session = await AppStateSessionHelper.safeGetSession()
    const { user, homeUserRoles: homeRoles } = container.state.app
    if (!session || !user || !homeRoles) return
    const roles = getSelectedNamespaceRoles({
      selectedNamespace: namespace,
      homeNamespace: user.namespace,
      homeRoles,
    })
    // The open page belongs to the studio that the member leaves, and must ask nothing of the next one.
    await arriveAt(page)
    await AppStateSessionHelper.moveSession({ namespace, roles })
  }
}
