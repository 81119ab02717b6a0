import type { Channel } from '../../../shared/api/channels/records.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { getDynamicBaseUrl } from '../../foundation/helpers/helpers.ts'
import { useMember } from '../../foundation/state/state.ts'

/**
 * A link to the channel through the web console. The hub's own link in it is not encoded, since the console expects it
 * that way.
 */
export function useJoinLink({ game_id: gameId, id }: Pick<Channel, 'game_id' | 'id'>): string {
  const { NIMBREL_BASE_URL, REDIRECT_URI } = useAppVars().vars
  const { namespace } = useMember()
  const hubLink = `${REDIRECT_URI}redirect-page/games/${gameId}/channels/${id}?share=true&namespace=${namespace}`
  return `${getDynamicBaseUrl(NIMBREL_BASE_URL)}?url=${hubLink}`
}
