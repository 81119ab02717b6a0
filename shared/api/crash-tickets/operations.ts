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
  /** At most one. Without a chosen type it holds only the keys. */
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

/** Shows the way back from a ticket to the page of its crash. */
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

/** In one project, or in all that the member can see. */
export const fetchJiraTicketList = describedBy(
  searchTickets,
  ({ projectId, ...argument }: Parameters<typeof searchTickets>[0] & { projectId?: string }) =>
    projectId ? searchTicketsOfProject({ ...argument, projectId }) : searchTickets(argument),
)

/** The backend's path says "namespace" here, unlike everywhere else. */
export const invalidateThirdpartyCrashReporterTokenCache = operation(
  'DELETE crashreporter/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches',
  anything,
)
