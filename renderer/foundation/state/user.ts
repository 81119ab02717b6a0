import { fetchCurrentUser } from '../../../shared/api/users/operations.ts'
import type { User } from '../../../shared/api/users/records.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { extractServiceErrorCode } from '../../../shared/request/backend-error.ts'
import { getSelectedNamespaceRoles } from '../roles/roles.ts'
import { changeApp } from './app-state.ts'
import type { AppStateContainer } from './app-state.ts'
import { AppStateSessionHelper } from './session.ts'

const USER_NOT_FOUND = 20008

const setUser = (container: AppStateContainer, user: User): Promise<void> => changeApp(container, { user })

const clearUser = (container: AppStateContainer): Promise<void> =>
  changeApp(container, { user: null, homeUserRoles: null })

/** Retries after a failed fetch. */
const fetchAgain = (container: AppStateContainer): Promise<void> =>
  changeApp(container, { userFailure: null })

/**
 * Keeps the member's record in sync with the session. Runs only when the container changes, so a failed fetch is
 * retried at the next change.
 */
function bindUser(container: AppStateContainer, appVars: AppVars): Unsubscribe {
  const urls = intoAPIParamURLs(appVars)
  /** The session that the member's record was read for. */
  let followed = container.state.app.session
  let isBusy = false

  async function fetchUser(): Promise<void> {
    let session = await AppStateSessionHelper.safeGetSession()
    const { userNotFound, hasNoNetwork, userFailure } = container.state.app
    if (!session || userNotFound || hasNoNetwork) return
    if (userFailure) await changeApp(container, { userFailure: null })
    // If the first attempt finds the token expired, the retry sends the new one.
    const getSessionFn = async () => (session = await AppStateSessionHelper.safeGetSession())
    const param = { ...APIAsyncParam.provideBaseUrlAndSession({ urls, session }), getSessionFn }
    const result = await APIParamCall.callWithRetry(param, fetchCurrentUser, {})

    // Another member may have signed in during the request.
    if (!session || container.state.app.session?.access_token !== session.access_token) return
    if (isLeft(result)) {
      // If the token was renewed during the request, the new one starts another fetch, and this failure does not
      // count.
      const newest = await AppStateSessionHelper.safeGetSession()
      if (newest?.access_token !== session.access_token) return
      const isNotFound = extractServiceErrorCode(result.left) === USER_NOT_FOUND
      return changeApp(container, isNotFound ? { userNotFound: true } : { userFailure: result.left })
    }
    const user = result.right
    const roles = getSelectedNamespaceRoles({
      selectedNamespace: session.namespace || user.namespace,
      homeNamespace: user.namespace,
      homeRoles: user.roles,
    })
    followed = session
    await changeApp(container, { user: { ...user, roles }, homeUserRoles: user.roles })
  }

  async function follow(): Promise<void> {
    const { session, user } = container.state.app
    const isSameToken = followed?.access_token === session?.access_token
    if (isSameToken && session && user && followed?.namespace !== session.namespace) {
      followed = session
      return setUser(container, { ...user, roles: session.roles })
    }
    if (!isSameToken || !user) await fetchUser()
  }

  return container.subscribe(async () => {
    if (isBusy) return
    isBusy = true
    try {
      let handled
      do {
        handled = container.state.app.session
        await follow()
      } while (container.state.app.session !== handled)
    } finally {
      isBusy = false
    }
  })
}

export const AppStateUserHelper = { bindUser, setUser, clearUser, fetchAgain }
