/*
 * Connects the shared ticket dialog to one crash. It loads the files of the event, gives the
 * dialog a summary, a preview and the files, and turns the dialog's answer into a request to
 * create or to link a ticket. Both requests start from the same ids, and both use one `begun`
 * record that lasts as long as the modal is mounted. Success goes to the caller's callbacks,
 * failure to a notification.
 */
import { useState } from 'react'
import { generatePath } from 'react-router'

import type { CrashEvent } from '../../shared/api/crash-events/records.ts'
import type { Issue } from '../../shared/api/crash-issues/records.ts'
import type { Game } from '../../shared/api/games/records.ts'
import type { Ticket } from '../../shared/api/tickets/records.ts'
import { combineURLPaths } from '../../shared/text/urls.ts'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useAPIAsyncParamContext } from '../foundation/bridge/api-async-param.tsx'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { consolePath } from '../foundation/vocabulary/web-console-routes.ts'
import {
  useCreateTicket,
  useJiraTicketList,
  useLinkIssue,
  useTicketIssueTypeList,
} from '../page-shell/data/replies/crash-tickets.ts'
import { useCrashEventFiles } from '../page-shell/data/replies/events.ts'
import type { BegunTicket } from '../page-shell/data/replies/new-ticket.ts'
import { useUpdateJiraBoard } from '../page-shell/data/replies/tracker.ts'
import { TicketDialog } from './form/ticket-dialog.tsx'
import { describeCrash, makeSummary, makeWebLink, previewCrash } from './ticket-texts.ts'

/**
 * The props that the crash modal and the feedback modal share. The caller receives the ticket only
 * after linking; after a creation it is just told of the success.
 */
export interface TicketModalProps {
  /** The tracker of the member's linked account: "atlassian" or "jiraserver". */
  platformId: string
  game: Game
  namespace: string
  onClose(): void
  onCreateTicketSuccess(): void
  onLinkTicketSuccess(ticket: Ticket, projectName: string): void
}

interface JiraCrashTicketModalProps extends TicketModalProps {
  crashIssue: Issue
  /** The event whose call stack and files go into the ticket. */
  crashEvent: CrashEvent
}

/**
 * A file is taken if its name contains one of these anywhere, in lower case.
 */
const ATTACHED = ['.log', '.dmp', '.webm']

/** Creates a ticket for a crash in the studio's tracker, or links an existing one. */
export function JiraCrashTicketModal(props: JiraCrashTicketModalProps) {
  const { platformId, game, namespace, crashIssue, crashEvent, onCreateTicketSuccess, onLinkTicketSuccess } =
    props
  const { issue_id: issueId, exception_message: message, third_party_issue_id: ticketBefore } = crashIssue
  const { baseUrl } = useAPIAsyncParamContext().urls
  const notify = useNotify()
  // The setter is left out on purpose of identity: each render sees the same object, so a ticket
  // recorded in it is still there at the next attempt. Changing it causes no render.
  const [begun] = useState<BegunTicket>({})
  const ofGame = { namespace, gameId: game.id, platformId }
  const eventId = crashEvent.event_id
  const found = useAnswer(useCrashEventFiles(), { namespace, gameId: game.id, issueId, eventId })
  // Empty until the files have been loaded. `isWaiting` tells the dialog about that time, since a
  // ticket created then would name no attachments.
  const files = found.data?.files.filter(({ name }) => ATTACHED.some((end) => name.includes(end))) ?? []
  const creation = useCreateTicket()
  const linking = useLinkIssue()
  // The common part of both requests. Properties written after it replace its own, which linking
  // uses for `ticketBefore`.
  const asked = { ...ofGame, issueId, ticketBefore }
  // The dialog shows a preview of the crash, but the request carries the full description. It has
  // to stand after `...ticket`, because the later property wins over one of the same name in the
  // draft.
  return (
    <TicketDialog
      className="jiraCrashTicketModal"
      game={ofGame}
      subject={{ summary: makeSummary(message), description: previewCrash(crashEvent), files, isCrash: true }}
      issueTypes={useTicketIssueTypeList()}
      finder={useJiraTicketList()}
      storeBoard={useUpdateJiraBoard()}
      isWaiting={found.isFetching}
      isCreating={creation.isLoading}
      isLinking={linking.isLoading}
      onCreate={(ticket) =>
        void creation.mutate(
          {
            ...asked,
            ...ticket,
            ...makeWebLink(
              message,
              combineURLPaths(baseUrl, generatePath(consolePath.crashIssue, { gameId: game.id, issueId })),
            ),
            begun,
            eventId,
            description: describeCrash({ baseUrl, gameId: game.id, message, event: crashEvent }),
            attachmentFilenames: files.map(({ name }) => name),
          },
          { onSuccess: () => onCreateTicketSuccess(), onError: notify.failure },
        )
      }
      onLink={({ id, key, url }, projectName) => {
        // Picks three fields, so that nothing else from the chosen ticket gets into the request or
        // to the caller.
        const ticket = { id, key, url }
        // A ticket in `begun` takes precedence over the one the issue came with: with "B" begun
        // and "A" on the issue, the request names "B". It is read at the moment of linking, so it
        // is current even without a new render.
        void linking.mutate(
          { ...asked, ticketBefore: begun.ticket?.id ?? ticketBefore, ticket },
          {
            onSuccess: () => onLinkTicketSuccess(ticket, projectName),
            onError: notify.failure,
          },
        )
      }}
      onClose={props.onClose}
    />
  )
}
