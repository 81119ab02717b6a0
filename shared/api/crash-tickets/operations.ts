import { anything, list } from '../../core/codec.ts'
import { describedBy, operation } from '../operation/operation.ts'
import type { JiraFixVersions, JiraIssueLinkType } from '../project-boards/records.ts'
import { JiraTicketCodec, TicketCodec, TicketIssueTypeCodec } from '../tickets/records.ts'
import { newTicketBody, webLinkBody } from '../tickets/requests.ts'
import type { NewTicket } from '../tickets/requests.ts'

const GAME = 'crashreporter/namespaces/{namespace}/games/{gameId}'
const TRACKER = `${GAME}/thirdpartyplatforms/{platformId}`

export const fetchTicketIssueTypeList = operation(`GET ${TRACKER}/issuetypes`, list(TicketIssueTypeCodec))

export interface NewCrashTicket extends NewTicket {
  fixVersions?: JiraFixVersions[]
  /** At most one link. It holds only the issue keys when no link type is chosen. */
  issueLinks?: Partial<JiraIssueLinkType>[]
}

export const createTicket = operation(
  `POST ${GAME}/issues/{issueId}/events/{eventId}/thirdpartyplatforms/{platformId}`,
  TicketCodec,
  {
    body: ({ fixVersions, issueLinks, ...ticket }: NewCrashTicket) => ({
      ...newTicketBody(ticket),
      fix_versions: fixVersions,
      issue_link_types: issueLinks,
    }),
  },
)

/** Adds a link to the crash's page to the ticket. */
export const addTicketWebLink = operation(
  `POST ${TRACKER}/tickets/{thirdPartyTicketId}/remotelinks`,
  anything,
  { body: webLinkBody },
)

export interface TicketSearch {
  query?: string
}
const search = ({ query }: TicketSearch) => ({ query })

const searchTickets = operation(`GET ${TRACKER}/issues`, list(JiraTicketCodec), { query: search })
const searchTicketsOfProject = operation(
  `GET ${TRACKER}/projects/{projectId}/issues`,
  list(JiraTicketCodec),
  { query: search },
)

/** Searches one project, or all projects that the member can see. */
export const fetchJiraTicketList = describedBy(
  searchTickets,
  ({ projectId, ...argument }: Parameters<typeof searchTickets>[0] & { projectId?: string }) =>
    projectId ? searchTicketsOfProject({ ...argument, projectId }) : searchTickets(argument),
)

/**
 * Clears the tracker tokens that the service has cached. Call this before you unlink an account. The path really says
 * "namespace", not "namespaces".
 */
export const invalidateThirdpartyCrashReporterTokenCache = operation(
  'DELETE crashreporter/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches',
  anything,
)
