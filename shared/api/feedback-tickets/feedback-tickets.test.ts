import { expect } from 'vitest'

import { addFeedback } from '../../../studio/world/feedback.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { addIssue } from '../../../studio/world/tracker.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('feedback-tickets', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const session = addPlaySession(world, comet.build().row, world.members[0]!)
  const feedback = addFeedback(world, session, { title: 'The ship is stuck' })
  const ticket = addIssue(world, 'Ships vanish')
  const GAME = `/feedback/namespaces/${namespace}/games/${comet.id}`
  const TRACKER = `${GAME}/thirdpartyplatforms/jiraserver`
  const of = { namespace, gameId: comet.id, platformId: 'jiraserver' }
  return {
    fetchTicketIssueTypeList: {
      with: of,
      asks: `GET ${TRACKER}/issuetypes`,
      reply: [{ name: 'Bug' }, { name: 'Task' }],
    },
    createTicket: {
      with: { ...of, issueId: feedback.id, issueSummary: 'Stuck', issueType: '10002', projectId: '10001' },
      asks: `POST ${GAME}/feedbacks/${feedback.id}/thirdpartyplatforms/jiraserver`,
      body: { issue_summary: 'Stuck', issue_type: '10002', project_id: '10001' },
      reply: { key: 'GAME-2' },
      after: () => expect(feedback.third_party_platform_name).toBe('jiraserver'),
    },
    addTicketWebLink: {
      with: { ...of, thirdPartyTicketId: ticket.id, webLinkIcon: 'i', webLinkTitle: 't', webLinkUrl: 'u' },
      asks: `POST ${TRACKER}/tickets/${ticket.id}/remotelinks`,
      body: { icon: { url16x16: 'i' }, title: 't', url: 'u' },
    },
    fetchJiraTicketList: {
      with: { ...of, query: 'game-1' },
      asks: `GET ${TRACKER}/feedbacks?query=game-1`,
      reply: [{ summary: 'Ships vanish' }],
    },
    invalidateThirdpartyFeedbackReporterTokenCache: {
      with: { namespace, platformId: 'jiraserver' },
      asks: `DELETE /feedback/namespace/${namespace}/thirdpartyplatforms/jiraserver/caches`,
    },
  }
})
