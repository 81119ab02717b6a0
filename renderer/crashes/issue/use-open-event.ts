import { useEffect, useEffectEvent } from 'react'

import type { Event } from '../../../shared/api/crash-events/records.ts'
import { useReadOn } from '../../foundation/backend/backend.ts'
import { useAIAssistantContext } from '../../foundation/state/state.ts'
import type { useIssueEvents } from '../../page-shell/data/replies/events.ts'
import { useIssueQuery } from './issue-query.ts'

export type IssueEvents = ReturnType<typeof useIssueEvents>

/** The crash that the address names, wherever in the list it stands. Without one, the first. */
export function useOpenEvent(events: IssueEvents) {
  const { rows, isFetching } = events
  const { eventId, change } = useIssueQuery()
  const named = rows.find(({ id }) => id === eventId)
  const isMissing = useReadOn(events, eventId !== '' && !named)
  const event = isMissing ? undefined : (named ?? rows[0])

  const tellAddress = useEffectEvent((id: string) => {
    if (id !== eventId) change({ eventId: id })
  })
  const openId = event?.id
  useEffect(() => {
    if (openId) tellAddress(openId)
  }, [openId])
  return { event, isLooking: isMissing || isFetching }
}

const LONGEST_NAME = 30

function nameEvent(message: string): string {
  const line = message.replaceAll('\n', '')
  return line.length > LONGEST_NAME ? `${line.slice(0, LONGEST_NAME)}...` : line
}

/** The assistant answers for the crash that the member looks at. */
export function useAssistantView(event: Event | undefined): void {
  const { setContext } = useAIAssistantContext()
  const view = useEffectEvent(() => {
    if (!event) return
    const { id, issue_id: issueId, game_version_id: versionId, exception_message: message } = event
    setContext({
      type: 'Crash',
      name: nameEvent(message),
      id: `versionId:${versionId},issueId:${issueId},eventId:${id}`,
    })
  })
  const openId = event?.id
  useEffect(() => view(), [openId])
}
