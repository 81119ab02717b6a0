import { expect, test } from 'vitest'

import { webLinksOf } from '../../../studio/services/tickets.ts'
import { addIssue } from '../../../studio/world/tracker.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { TicketIssueTypeCodec } from '../tickets/records.ts'
import * as operations from './operations.ts'

checkOperations('crash-tickets', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const crash = comet.crash('Access violation', { build: comet.build() })
  const ticket = addIssue(world, 'Ships vanish')
  const tool = addIssue(world, 'Ships vanish in the editor', '10002')
  const GAME = `/crashreporter/namespaces/${namespace}/games/${comet.id}`
  const TRACKER = `${GAME}/thirdpartyplatforms/atlassian`
  const of = { namespace, gameId: comet.id, platformId: 'atlassian' }
  const event = { issueId: crash.issueId, eventId: crash.events[0]!.id }
  const NEW = `POST ${GAME}/issues/${event.issueId}/events/${event.eventId}/thirdpartyplatforms/atlassian`
  const link = {
    inward: '',
    inward_issue_key: '',
    name: 'Blocks',
    outward: 'blocks',
    outward_issue_key: 'GAME-1',
  }
  const otherField = { key: 'build', schema_type: 'number', schema_items: '', value_number: 7 }
  return {
    fetchTicketIssueTypeList: {
      with: of,
      asks: `GET ${TRACKER}/issuetypes`,
      reply: [{ name: 'Bug', other_fields: null }, { name: 'Task' }],
    },
    createTicket: [
      {
        with: { ...of, ...event, issueSummary: 'Crash', issueType: '10001', projectId: '10002' },
        asks: NEW,
        body: { issue_summary: 'Crash', issue_type: '10001', project_id: '10002' },
        reply: { key: 'TOOL-3' },
        after: () => expect(crash.ticket).toMatchObject({ third_party_issue_key: 'TOOL-3' }),
      },
      {
        with: {
          ...of,
          ...event,
          assigneeId: 'a1',
          assigneeName: 'Ada',
          description: 'It fell over.',
          issueSummary: 'Crash',
          issueType: '10001',
          labels: ['art'],
          otherFields: [otherField],
          priorityId: '1',
          projectId: '10001',
          attachmentFilenames: ['game.log'],
          fixVersions: [{ id: '7' }],
          issueLinks: [link],
          transitionId: '21',
        },
        asks: NEW,
        body: {
          assignee_id: 'a1',
          assignee_name: 'Ada',
          description: 'It fell over.',
          issue_summary: 'Crash',
          issue_type: '10001',
          labels: ['art'],
          other_fields: [otherField],
          priority_id: '1',
          project_id: '10001',
          attachment_filenames: ['game.log'],
          fix_versions: [{ id: '7' }],
          issue_link_types: [link],
          transition_id: '21',
        },
        reply: { key: 'GAME-3' },
      },
    ],
    addTicketWebLink: {
      with: {
        ...of,
        thirdPartyTicketId: ticket.id,
        webLinkIcon: 'https://i.example',
        webLinkTitle: 'Crash',
        webLinkUrl: 'https://c.example',
      },
      asks: `POST ${TRACKER}/tickets/${ticket.id}/remotelinks`,
      body: { icon: { url16x16: 'https://i.example' }, title: 'Crash', url: 'https://c.example' },
      after: () => expect(webLinksOf(world).get(ticket.id)).toEqual(['https://c.example']),
    },
    fetchJiraTicketList: [
      { with: of, asks: `GET ${TRACKER}/issues?`, reply: [{ key: ticket.key }, { key: tool.key }] },
      {
        with: { ...of, projectId: 'TOOL', query: 'ships' },
        asks: `GET ${TRACKER}/projects/TOOL/issues?query=ships`,
        reply: [{ key: tool.key }],
      },
    ],
    invalidateThirdpartyCrashReporterTokenCache: {
      with: { namespace, platformId: 'atlassian' },
      asks: `DELETE /crashreporter/namespace/${namespace}/thirdpartyplatforms/atlassian/caches`,
    },
  }
})

test('a ticket field without fixed values has null for `allowed_values`', () => {
  const field = { key: '', name: '', schema_items: '', schema_type: '', default_value: { id: '', name: '' } }
  const type = { id: '', description: '', name: '', applied_standard_field_keys: [], required_field_keys: [] }
  const required = [{ ...field, allowed_values: null }]
  expect(TicketIssueTypeCodec.is({ ...type, other_fields: null, required_fields: required })).toBe(true)
  expect(TicketIssueTypeCodec.is({ ...type, other_fields: null })).toBe(false)
})
