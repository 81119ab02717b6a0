/*
 * Runs the issue operations against a simulated world with one game, one build and two issues of
 * different frequency. Totals, sort order and offsets in the expected replies all follow from the
 * crash counts chosen at the start. The remaining tests check which fields the issue and version
 * codecs insist on, and which status text wins when several apply.
 */
import { expect, test } from 'vitest'

import { openIssue } from '../../../studio/world/issue-state.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { AffectedVersionByIssueCodec, IssueCodec } from './records.ts'
import { getStatusText } from './status-text.ts'

checkOperations('crash-issues', operations, ({ world }) => {
  const { namespace } = world
  // Supplies the user `jonas`, who is expected beside `ada` among the users of the rare issue.
  world.member('Jonas Weller')
  const comet = world.game('Comet')
  const build = comet.build()
  const versionId = build.row.game_version_id
  // The counts of 5 and 2 must differ. They add up to the 7 crashes of the version summary, and
  // sorting by `crashes:asc` has to put `rare` before `often`.
  const often = comet.crash('Access violation', { build, times: 5 })
  const rare = comet.crash('Assertion failed', { build, times: 2 })
  const NAMESPACE = `/crashreporter/namespaces/${namespace}`
  const GAME = `${NAMESPACE}/games/${comet.id}`
  // Requests for a single issue use `rare`. Its expected offset of 1 is a position counted from
  // zero, with `often` ahead of it.
  const ISSUE = `${GAME}/issues/${rare.issueId}`
  const game = { namespace, gameId: comet.id }
  const issue = { ...game, issueId: rare.issueId }
  // Serves as both the input and the expected body, since the bulk update sends its rows unchanged
  // as a bare array.
  const resolution = {
    issue_id: rare.issueId,
    is_resolved: true,
    is_snoozed: false,
    resolved_on_game_version_id: versionId,
  }
  // The histogram, user and offset requests are expected to end in a bare `?` when no query value
  // is given. In the game's issue list, `offset=0` and `isLive=false` must appear, so zero and
  // false are not treated as absent. The search for `ASSERT` finds "Assertion failed", which shows
  // that case is ignored.
  return {
    fetchIssue: {
      with: issue,
      asks: `GET ${ISSUE}`,
      reply: { crashes: 2, users: 2, first_appear_version: '1.0', third_party_issue_status: { name: '' } },
    },
    fetchCrashCountHistogram: {
      with: issue,
      asks: `GET ${ISSUE}/crash-histogram?`,
      reply: { issue_id: rare.issueId },
    },
    fetchVersionIssueSummary: {
      with: { ...game, gameVersionId: versionId },
      asks: `GET ${GAME}/versions/${versionId}/summary`,
      reply: { crashes: 7, issues: 2, users: 2, game_name: 'Comet' },
    },
    linkTicketToIssue: [
      {
        with: {
          ...issue,
          ticket: { id: '7', key: 'GAME-7', url: 'https://t.example/7' },
          platformId: 'atlassian',
        },
        asks: `PATCH ${ISSUE}`,
        body: {
          third_party_issue_id: '7',
          third_party_issue_key: 'GAME-7',
          third_party_issue_url: 'https://t.example/7',
          third_party_platform_name: 'atlassian',
        },
        // The ticket must be stored on the issue itself. In the next case the empty strings are
        // sent as they are, and without a `platformId` the body has no platform name.
        after: () => expect(rare.ticket).toMatchObject({ third_party_issue_key: 'GAME-7' }),
      },
      {
        with: { ...issue, ticket: { id: '', key: '', url: '' } },
        asks: `PATCH ${ISSUE}`,
        body: { third_party_issue_id: '', third_party_issue_key: '', third_party_issue_url: '' },
      },
    ],
    fetchNamespaceIssueList: {
      with: { namespace, search: 'ASSERT' },
      asks: `GET ${NAMESPACE}/issues?search=ASSERT`,
      reply: { data: [{ issue_id: rare.issueId, game_name: 'Comet' }] },
    },
    fetchGameIssueList: [
      {
        with: { ...game, limit: 20, offset: 0, sortBy: 'crashes:asc', status: 'active', isLive: false },
        asks: `GET ${GAME}/issues?limit=20&offset=0&sortBy=crashes%3Aasc&status=active&isLive=false`,
        reply: { data: [{ issue_id: rare.issueId }, { issue_id: often.issueId }] },
      },
      {
        with: { ...game, status: 'resolved' },
        asks: `GET ${GAME}/issues?status=resolved`,
        reply: { data: [] },
      },
    ],
    fetchAffectedVersionByIssue: {
      with: { ...issue, limit: 20, offset: 0 },
      asks: `GET ${ISSUE}/versions?limit=20&offset=0`,
      reply: { data: [{ id: versionId, version_string: '1.0' }] },
    },
    fetchAffectedUserByIssueList: {
      with: issue,
      asks: `GET ${ISSUE}/users?`,
      reply: { data: [{ user_name: 'ada' }, { user_name: 'jonas' }] },
    },
    fetchGameIssueOffset: {
      with: issue,
      asks: `GET ${ISSUE}/offset?`,
      reply: { offset: 1 },
    },
    updateBulkTicketStatus: {
      with: { ...game, issues: [resolution] },
      asks: `PATCH ${GAME}/issues/status`,
      body: [resolution],
      // Checks the stored state, because the case expects no particular reply. The list of
      // resolved issues above is expected to be empty, so this change must not be visible to that
      // case.
      after: () =>
        expect(rare.status).toMatchObject({ is_resolved: true, resolved_on_game_version_id: versionId }),
    },
  }
})

test('an issue without a ticket still needs a ticket status', () => {
  // Reads the names of the required text fields from the codec itself, so a text field added there
  // is filled in without a change to this test.
  const fields = Object.entries(IssueCodec.fields).filter(([, { name }]) => name === 'string')
  // Fields that are not plain text are given by hand. A new required one has to be added here, or
  // the first expectation fails.
  const issue = {
    ...Object.fromEntries(fields.map(([name]) => [name, ''])),
    crashes: 1,
    users: 1,
    status: openIssue(),
  }
  const state = { color_name: '', description: '', name: '' }
  // Both expectations use the same object, so the missing ticket status is the sole reason for the
  // second result. A status made of empty strings is enough to pass.
  expect(IssueCodec.is({ ...issue, third_party_issue_status: state })).toBe(true)
  expect(IssueCodec.is(issue)).toBe(false)
})

// The ticket's own status comes before the flags, and resolved comes before snoozed. The first row
// sets all three and still shows `In Progress`; an empty name counts as no ticket status.
test.each([
  { name: 'In Progress', isResolved: true, isSnoozed: true, text: 'In Progress' },
  { name: '', isResolved: true, isSnoozed: true, text: 'resolved' },
  { name: '', isResolved: false, isSnoozed: true, text: 'snoozed' },
  { name: '', isResolved: false, isSnoozed: false, text: 'active' },
])(
  'an issue with ticket status "$name", resolved $isResolved and snoozed $isSnoozed is shown as "$text"',
  ({ name, text, ...flags }) => {
    // `flags` holds what is left of the row, `isResolved` and `isSnoozed`, under the names that
    // `getStatusText` expects.
    expect(getStatusText({ ticketStatus: { name }, ...flags })).toBe(text)
  },
)

test('an affected version needs `deleted_at`, which may be null', () => {
  const texts = { id: '', game_id: '', version_string: '', selected_profile_name: '', branch_name: '' }
  const version = { ...texts, created_at: '', updated_at: '' }
  // Null is a value that the field may have, while leaving the field out makes the record invalid.
  expect(AffectedVersionByIssueCodec.is({ ...version, deleted_at: null })).toBe(true)
  expect(AffectedVersionByIssueCodec.is(version)).toBe(false)
})
