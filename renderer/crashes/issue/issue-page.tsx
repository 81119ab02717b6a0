import { useParams } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { useIssueEvents } from '../../page-shell/data/records/events.ts'
import { useQueryParams } from '../../page-shell/hooks/query-params.ts'
import { LoadingState } from '../../widgets/screen/screen.ts'
import { CrashEvent } from '../event/event.tsx'

/** One cause of crashes. */
export function IssuePage() {
  const { gameId = '', issueId = '' } = useParams()
  const { namespace } = useMember()
  const { getSearchQueryStringValue } = useQueryParams()
  const events = useIssueEvents({ namespace, gameId, issueId })
  const wanted = getSearchQueryStringValue('eventId')
  const event = events.rows.find(({ id }) => id === wanted) ?? events.rows[0]
  if (!event) return <LoadingState />
  return <CrashEvent key={event.id} namespace={namespace} gameId={gameId} event={event} />
}
