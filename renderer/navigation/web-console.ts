/** What the maker's web console shows of a studio, and the hub does not. */
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { openOutside } from '../foundation/helpers/helpers.ts'
import { CURRENT_REDIRECT_USER_QUERY } from '../foundation/page-utilities/page-utilities.tsx'
import { useMember } from '../foundation/state/state.ts'

/** Opens in the system's browser, where somebody else may be signed in: the address says for whom it is meant. */
export function useOpenWebConsole() {
  const { NIMBREL_BASE_URL: baseUrl } = useAppVars().vars
  const { userId } = useMember().user
  return (path: string): void => {
    const url = new URL(`${baseUrl}/admin/${path}`)
    url.searchParams.set(CURRENT_REDIRECT_USER_QUERY, userId)
    openOutside(url)
  }
}
