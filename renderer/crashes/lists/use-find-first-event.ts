import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useIssueEventList } from '../../page-shell/data/replies/events.ts'

/** Finds the latest crash of an issue, because the assistant analyzes single crashes. */
export function useFindFirstEvent(gameId: string) {
  const { namespace } = useMember()
  const { fetchData } = useIssueEventList()
  const notify = useNotify()

  return async (issueId: string) => {
    const events = await fetchData({ namespace, gameId, issueId, limit: 1, offset: 0 })
    if (!events) return null
    if (isLeft(events)) return (notify.failure(events.left), null)
    const [event] = events.right.data
    if (!event) return (notify.warn('The crashes of this issue are no longer available.'), null)
    return { versionId: event.game_version_id, eventId: event.id }
  }
}
