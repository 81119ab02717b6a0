/** Opens the pages of a studio that only the maker's web console has. */
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { openOutside } from '../foundation/helpers/helpers.ts'
import { CURRENT_REDIRECT_USER_QUERY } from '../foundation/page-utilities/page-utilities.tsx'
import { useMember } from '../foundation/state/state.ts'

/** The address names the member, because somebody else may be signed in to the web console in the browser. */
export function useOpenWebConsole() {
  const { NIMBREL_BASE_URL: baseUrl } = useAppVars().vars
  const { userId } = useMember().user
  return (path: string): void => {
    const url = new URL(`${baseUrl}/admin/${path}`)
    url.searchParams.set(CURRENT_REDIRECT_USER_QUERY, userId)
    openOutside(url)
  }
}
