import { getSelectedNamespaceRoles } from '../../foundation/roles/roles.ts'
import { AppStateSessionHelper, useAppStateContainer } from '../../foundation/state/state.ts'
import { useArrival } from '../hooks/use-arrival.ts'
import { lastOpenGamePath } from './last-open-games.ts'

/**
 * Switches to another of the member's studios and opens a page there. By default that is the game they last had open.
 */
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
    // Leave the open page before the session moves. It belongs to the old studio and would send its requests to the
    // new one.
    await arriveAt(page)
    await AppStateSessionHelper.moveSession({ namespace, roles })
  }
}
