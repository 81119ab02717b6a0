import type { AppVars } from '../../shared/frame/app-vars.ts'
import { combineURLPaths } from '../../shared/text/urls.ts'
import type { ClientCredentials } from '../foundation/state/state.ts'

/** Returns null when one of the build's addresses is invalid, since nobody could sign in then. */
function fromAppVars({ vars }: AppVars): ClientCredentials | null {
  try {
    return {
      namespace: vars.NAMESPACE || null,
      clientId: vars.CLIENT_ID || null,
      redirectUri: new URL(vars.REDIRECT_URI),
      loginUrl: new URL(vars.DEBUG_OVERRIDE_LOGIN_URL || combineURLPaths(vars.NIMBREL_BASE_URL, 'login')),
    }
  } catch {
    return null
  }
}

export const ClientCredentialsHelper = { fromAppVars }
