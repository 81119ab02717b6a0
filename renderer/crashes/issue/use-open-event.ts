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

/** Whether the list still holds the crash after the member has chosen a version or days. */
function isListed(event: Event, { versionId, startTime, endTime }: Narrowing): boolean {
  const timeMs = Date.parse(event.time_occurrence)
  return (
    (!versionId || event.game_version_id === versionId) &&
    (!startTime || timeMs >= Date.parse(startTime)) &&
    (!endTime || timeMs <= Date.parse(endTime))
  )
}

/**
 * The crash that the address names, or else the first of the list. One that a link names is looked for on all pages of
 * the list. One that is already open needs no search when the list is narrowed: it stays open if it still belongs to
 * the list, and otherwise gives way to the first.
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
  // Another one counts as open only once the effect below has put it into the address.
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
