/*
 * Connects the shared ticket dialog to a piece of feedback. Each action builds a common request
 * from the ids, the web link and the project name, then takes one of two routes: the feedback
 * service, or the function that the caller supplied. Only the service's route adds the earlier
 * ticket and the session. Names of the version and the build are loaded for the description, and
 * the busy states of both routes are merged for the dialog.
 */
import { useState } from 'react'
import { generatePath } from 'react-router'

import type { Ticket } from '../../shared/api/tickets/records.ts'
import type { NewTicket, WebLink } from '../../shared/api/tickets/requests.ts'
import { combineURLPaths } from '../../shared/text/urls.ts'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useAPIAsyncParamContext } from '../foundation/bridge/api-async-param.tsx'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { consolePath } from '../foundation/vocabulary/web-console-routes.ts'
import { useBuild } from '../page-shell/data/replies/builds.ts'
import {
  useCreateTicket,
  useJiraTicketList,
  useLinkIssue,
  useTicketIssueTypeList,
  useUpdateJiraBoard,
} from '../page-shell/data/replies/feedback-tickets.ts'
import type { BegunTicket } from '../page-shell/data/replies/new-ticket.ts'
import { useGameVersion } from '../page-shell/data/replies/versions.ts'
import type { TicketModalProps } from './crash-ticket.tsx'
import { TicketDialog } from './form/ticket-dialog.tsx'
import type { TicketDraft } from './form/ticket-form.ts'
import { describeFeedback, makeWebLink } from './ticket-texts.ts'

/**
 * What both custom functions receive besides the ticket. `makeRequest` builds it.
 */
interface TicketOfItem extends WebLink {
  namespace: string
  gameId: string
  issueId: string
  platformId: string
  thirdPartyProjectName: string
}

/**
 * Each custom function replaces only its own step, so a caller may supply one and keep the default
 * for the others.
 */
interface JiraFeedbackTicketModalProps extends TicketModalProps {
  issue: {
    id: string
    title: string
    description: string
    files: readonly { filepath: string; download_url: string }[]
    /** The ticket that the feedback already has. */
    third_party_issue_id?: string
  }
  /** The build from which the feedback comes. Needed unless the caller builds the link and the description. */
  gameVersionId?: string
  buildId?: string
  sessionId?: string
  /** These replace the feedback service. They return nothing if they fail. */
  customCreateTicket?(request: TicketOfItem & NewTicket): Promise<Ticket | null | undefined>
  /**
   * Any truthy result counts as success; it is not used for anything else.
   */
  customLinkTicket?(request: TicketOfItem & { ticket: Ticket }): Promise<unknown>
  customBuildWebLinkUrl?(baseUrl: string): string
  customBuildDescription?(place: { versionName: string; buildName: string; baseUrl: string }): string
}

/** Creates or links a ticket for a player's feedback, or for another report in the same form. */
export function JiraFeedbackTicketModal(props: JiraFeedbackTicketModalProps) {
  const { platformId, game, namespace, issue, onCreateTicketSuccess, onLinkTicketSuccess } = props
  // A missing id becomes an empty string, which the `&&` conditions below treat as absent.
  const { gameVersionId: versionId = '', buildId = '', sessionId = '' } = props
  const { customCreateTicket, customLinkTicket, customBuildWebLinkUrl, customBuildDescription } = props
  const { baseUrl } = useAPIAsyncParamContext().urls
  const notify = useNotify()
  // One object for the life of the modal. Creation receives it, and `findSeen` reads the ticket
  // from it.
  const [begun] = useState<BegunTicket>({})
  const creation = useCreateTicket()
  const linking = useLinkIssue()
  const ownCreation = useTask()
  const ownLinking = useTask()

  const gameId = game.id
  const ofGame = { namespace, gameId, platformId }
  // Hooks have to run at each render, so without both ids the question is an empty string instead
  // of the call being skipped. `build` inherits that empty string.
  const version = versionId && buildId && { namespace, gameId, gameVersionId: versionId }
  const build = version && { ...version, gameBuildId: buildId }
  // The ids stand in for the names until the answers arrive, or for good if none does.
  const versionName = useAnswer(useGameVersion(), version).data?.version_string ?? versionId
  const buildName = useAnswer(useBuild(), build).data?.build_name ?? buildId

  // The default text is built only if the custom function is absent or returns null or undefined;
  // an empty string from it is kept.
  function describe(): string {
    const names = { versionName, buildName, baseUrl }
    const { description } = issue
    return (
      customBuildDescription?.(names) ??
      describeFeedback({ ...names, gameId, versionId, buildId, description })
    )
  }
  // The route needs ids that a caller with its own link may not have. `??` evaluates the right
  // side only when needed, so the route is not built for such a caller.
  function findAddress(): string {
    const ids = { gameId, versionId, buildId, sessionId, issueId: issue.id }
    return (
      customBuildWebLinkUrl?.(baseUrl) ??
      combineURLPaths(baseUrl, generatePath(consolePath.sessionIssue, ids))
    )
  }
  // A function, because `begun` may have changed since the last render. The session needs all
  // three ids and a defined `third_party_issue_id`: an empty string there still gives a session,
  // while undefined gives null. `ticketBefore` prefers the begun ticket, then the feedback's own,
  // then an empty string.
  const findSeen = () => ({
    ticketBefore: begun.ticket?.id ?? issue.third_party_issue_id ?? '',
    session:
      versionId && buildId && sessionId && issue.third_party_issue_id !== undefined
        ? { gameVersionId: versionId, buildId, sessionId }
        : null,
  })
  const makeRequest = (thirdPartyProjectName: string) => ({
    ...ofGame,
    ...makeWebLink(issue.title, findAddress()),
    issueId: issue.id,
    thirdPartyProjectName,
  })

  function create(ticket: TicketDraft, projectName: string) {
    // The service doesn't support these two fields.
    const { fixVersions: _, issueLinks: _links, ...draft } = ticket
    // The order matters: the description comes after the draft and so replaces any text the draft
    // holds under that name. All files of the feedback are attached, by their paths.
    const request = {
      ...makeRequest(projectName),
      ...draft,
      description: describe(),
      attachmentFilenames: issue.files.map(({ filepath }) => filepath),
    }
    // The custom function gets the plain request, without `begun`, the earlier ticket or the
    // session.
    if (!customCreateTicket) {
      void creation.mutate(
        { ...request, ...findSeen(), begun },
        { onSuccess: () => onCreateTicketSuccess(), onError: notify.failure },
      )
      return
    }
    // Null or undefined means failure, so the caller is told of success only for a real ticket.
    ownCreation.run(async () => {
      if (await customCreateTicket(request)) onCreateTicketSuccess()
    })
  }

  function link({ id, key, url }: Ticket, projectName: string) {
    // Reduces the chosen ticket to three fields. The request and the success callback on either
    // route use this same copy.
    const ticket = { id, key, url }
    const request = { ...makeRequest(projectName), ticket }
    const tell = () => onLinkTicketSuccess(ticket, projectName)
    if (!customLinkTicket) {
      void linking.mutate(
        { ...request, ...findSeen(), feedbackId: issue.id },
        { onSuccess: tell, onError: notify.failure },
      )
      return
    }
    ownLinking.run(async () => {
      if (await customLinkTicket(request)) tell()
    })
  }

  // The dialog shows the feedback's own description, while `create` sends the result of
  // `describe`. Either route being busy marks the action as running.
  return (
    <TicketDialog
      className="jiraFeedbackTicketModal"
      game={ofGame}
      subject={{
        summary: issue.title,
        description: issue.description,
        files: issue.files.map(({ filepath: name, download_url }) => ({ name, download_url })),
        isCrash: false,
      }}
      issueTypes={useTicketIssueTypeList()}
      finder={useJiraTicketList()}
      storeBoard={useUpdateJiraBoard()}
      isCreating={creation.isLoading || ownCreation.isBusy}
      isLinking={linking.isLoading || ownLinking.isBusy}
      onCreate={create}
      onLink={link}
      onClose={props.onClose}
    />
  )
}
