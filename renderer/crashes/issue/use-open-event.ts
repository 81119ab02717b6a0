import { useEffect, useEffectEvent, useState } from 'react'

import type { Event } from '../../../shared/api/crash-events/records.ts'
import { useReadOn } from '../../foundation/backend/backend.ts'
import { useAIAssistantContext } from '../../foundation/state/state.ts'
import type { useIssueEvents } from '../../page-shell/data/replies/events.ts'
import { useIssueQuery } from './issue-query.ts'

export type IssueEvents = ReturnType<typeof useIssueEvents>

interface Narrowing {
  versionId: string
  startTime: string
  endTime: string
}

/** Whether the crash matches the current filters. */
function isListed(event: Event, { versionId, startTime, endTime }: Narrowing): boolean {
  const timeMs = Date.parse(event.time_occurrence)
  return (
    (!versionId || event.game_version_id === versionId) &&
    (!startTime || timeMs >= Date.parse(startTime)) &&
    (!endTime || timeMs <= Date.parse(endTime))
  )
}

/**
 * Returns the crash to show: the one from the URL, or else the first of the list. A crash from a link may be on a
 * later page, so pages are loaded until it is found. When the filters change, an open crash stays open if it matches
 * them. Otherwise the first one opens.
 */
export function useOpenEvent(events: IssueEvents) {
  const { rows, isFetching } = events
  const { eventId, change, ...narrowing } = useIssueQuery()
  const [opened, setOpened] = useState<Event>()
  const isOpened = opened?.id === eventId
  const kept = isOpened && isListed(opened, narrowing) ? opened : undefined
  const named = rows.find(({ id }) => id === eventId) ?? kept
  const isMissing = useReadOn(events, eventId !== '' && !named && !isOpened)
  const event = isMissing ? undefined : (named ?? rows[0])
  // Another crash counts as open once the URL contains its id, which the effect below writes.
  if (event?.id === eventId && event !== opened) setOpened(event)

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

/** Tells the assistant which crash the member is looking at. */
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
