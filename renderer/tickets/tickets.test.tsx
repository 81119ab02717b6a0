/*
 * Drives the ticket dialogs as a member would, against a simulated studio with a tracker. A test
 * sets up the world, opens a dialog, types and presses, then checks the requests that were sent,
 * the callbacks and what the world holds afterwards. Several tests make a request fail or change a
 * record behind the dialog's back, to prove that no second ticket is made and no colleague's link
 * is overwritten.
 */
import { Route, Routes } from 'react-router'
import { expect, test, vi } from 'vitest'

import { addFeedback } from '../../studio/world/feedback.ts'
import { addPlaySession } from '../../studio/world/play-sessions.ts'
import { fillTicketTypes } from '../../studio/sample/ticket-types.ts'
import { feedbackProjectsOf } from '../../studio/services/games.ts'
import { webLinksOf } from '../../studio/services/tickets.ts'
import { addIssue, trackerOf } from '../../studio/world/tracker.ts'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useGame } from '../page-shell/data/replies/games.ts'
import { useIssue } from '../page-shell/data/replies/crashes.ts'
import { useCrashEvent } from '../page-shell/data/replies/events.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import {
  JiraConnectModal,
  JiraCrashTicketModal,
  JiraFeedbackTicketModal,
  JiraResolveModal,
  JiraTicketLink,
} from './tickets.tsx'

/**
 * The line break is there on purpose: descriptions drop it without putting a space in its place.
 */
const MESSAGE = 'Lantern outlives\nits light on the quay'

/**
 * Sets up what the ticket tests share: a studio with ticket types, an admin, and a game with one
 * version, one build and one crash. Each call makes a new world, so tests don't see each other's
 * tickets.
 */
async function startWithTracker() {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  fillTicketTypes(world)
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  // The game already has its tracker project, so no test has to choose one first.
  comet.row.third_party_project_id = '10001'
  const build = comet.version('1.0').build({ name: 'comet-1' })
  const crash = comet.crash(MESSAGE, { build })
  const { namespace } = ada
  const ofGame = { namespace, gameId: comet.id }
  /** The bodies of the matching requests, oldest first. */
  const sent = (method: string, end: string) =>
    studio.requests
      .filter((request) => request.method === method && request.path.endsWith(end))
      .map(({ body }) => body as Record<string, unknown>)
  // Typed mocks, so that a test can tell success from a press that had no effect.
  const callbacks = {
    onClose: vi.fn<() => void>(),
    onCreateTicketSuccess: vi.fn<() => void>(),
    onLinkTicketSuccess: vi.fn<(ticket: object, project: string) => void>(),
  }
  const tracked = { namespace, platformId: 'atlassian', ...callbacks }

  // Loads the game, the issue and the event through the real hooks and renders nothing until all
  // three are there, so the dialog starts with complete records.
  function CrashTicket() {
    const issueId = crash.issueId
    const game = useAnswer(useGame(), ofGame).data
    const issue = useAnswer(useIssue(), { ...ofGame, issueId }).data
    // The event is looked up by the ids of the crash and of its build; both come from the same
    // world.
    const asked = {
      ...ofGame,
      issueId,
      eventId: crash.events[0]!.id,
      gameVersionId: build.row.game_version_id,
    }
    const event = useAnswer(useCrashEvent(), asked).data
    return (
      game &&
      issue &&
      event && <JiraCrashTicketModal {...tracked} game={game} crashIssue={issue} crashEvent={event} />
    )
  }
  return { studio, world, open, ada, comet, build, crash, ofGame, sent, callbacks, tracked, CrashTicket }
}

test('a ticket for a crash can be created with every kind of field', async () => {
  const { world, open, ada, crash, sent, callbacks, CrashTicket } = await startWithTracker()
  // Takes the key GAME-1, which is why the new ticket is GAME-2 below.
  addIssue(world, 'Lamps, and what they light')
  const page = await open(<CrashTicket />, { as: ada })
  // The notice is awaited before the requests are read; otherwise the list could still be empty.
  await page.sees('Board was updated')
  expect(sent('PUT', crash.gameId)).toMatchObject([{ name: 'Comet', third_party_project_id: '10001' }])

  // Types into a field and picks from the list it opens. The third argument is for options that
  // read differently from the typed text: 'lamps' finds 'GAME-1 Lamps'.
  const choose = async (field: string, text: string, option = text) => {
    await page.types(field, text)
    await page.choose(option)
  }
  await choose('*Issue type', 'Story')
  await choose('Status', 'In progress')
  await choose('Labels', 'art')
  await choose('*Priority', 'High')
  await choose('Assignee', 'Ada')
  await choose('Fix versions', '1.0')
  // The typed words belong to the inward phrase 'comes, in part, from'. The request must therefore
  // carry GAME-1 as the inward key and leave the outward one empty. The commas show that the
  // phrase isn't cut at them.
  await choose('Link Type', 'comes, in part')
  await choose('Search jira ticket', 'lamps', 'GAME-1 Lamps')
  await page.types('*Summary', 'Lanterns outlive their lights')
  await choose('*Severity', 'Blocker')
  await page.types('Players affected', '12')
  await choose('Teams', 'Art')
  await choose('Keywords', 'quay')
  await page.press('Create')
  // The request is complete only once the callback has run, so its body is checked after this.
  await vi.waitFor(() => expect(callbacks.onCreateTicketSuccess).toHaveBeenCalledOnce())

  const [ticket] = sent('POST', `${crash.events[0]!.id}/thirdpartyplatforms/atlassian`)
  // Chosen names must arrive as ids: 'Story' as 10003, 'Blocker' as 1. The lists have to match in
  // length too, so the untouched customfield_4 must be absent, while customfield_1 is sent though
  // nothing was typed into it.
  expect(ticket).toMatchObject({
    issue_summary: 'Lanterns outlive their lights',
    issue_type: '10003',
    project_id: '10001',
    transition_id: '21',
    labels: ['art'],
    priority_id: '1',
    assignee_id: ada.userId,
    assignee_name: 'Ada Brandt',
    fix_versions: [{ id: '7' }],
    issue_link_types: [
      {
        inward: 'comes, in part, from',
        outward: 'leads to vers. 2',
        name: 'Cause, in part',
        inward_issue_key: 'GAME-1',
        outward_issue_key: '',
      },
    ],
    other_fields: [
      { key: 'customfield_1', value_string: 'A black screen' },
      { key: 'customfield_2', value_string: '1' },
      { key: 'customfield_3', value_number: 12 },
      { key: 'customfield_5', value_array_string: ['3'] },
      { key: 'customfield_6', value_array_string: ['quay'] },
    ],
  })
  // 'outlives' and 'its' have run together, as the line break was removed.
  expect(ticket!['description']).toContain('*Lantern outlivesits light on the quay*')
  expect(crash.ticket.third_party_issue_key).toBe('GAME-2')
  // The ticket has exactly one link, and it leads back to this crash in the web console.
  expect([...webLinksOf(world).values()].flat()).toEqual([
    expect.stringContaining(`/admin/games/${crash.gameId}/crashreporter/issues/${crash.issueId}`),
  ])
})

test('if linking a new ticket fails, the next try links it instead of creating another one', async () => {
  const { studio, world, open, ada, callbacks, CrashTicket } = await startWithTracker()
  // Only the next request for a remote link fails. The ticket itself has been created by then.
  studio.faults.next('POST *remotelinks', { status: 400 })
  const page = await open(<CrashTicket />, { as: ada })
  await page.press('Create')
  // The second press must come after the failure; an earlier one might meet a dialog that is still
  // busy.
  await vi.waitFor(() => expect(studio.requests.some(({ status }) => status === 400)).toBe(true))
  expect(callbacks.onCreateTicketSuccess).not.toHaveBeenCalled()
  await page.press('Create')
  await vi.waitFor(() => expect(callbacks.onCreateTicketSuccess).toHaveBeenCalled())
  // A second ticket would make this two.
  expect(trackerOf(world).issues).toHaveLength(1)
})

test('a crash can be linked to an existing ticket, unless a colleague has linked one first', async () => {
  const { world, open, ada, crash, callbacks, CrashTicket } = await startWithTracker()
  const { id, key, url } = addIssue(world, 'Lamps')
  const page = await open(<CrashTicket />, { as: ada })
  await page.press('Link ticket')
  await page.types('Jira ticket', 'lamps')
  await page.choose('GAME-1 Lamps')

  // Changes the record after the dialog has loaded it, as a colleague would. The dialog still
  // believes that the crash has no ticket.
  crash.ticket.third_party_issue_id = 'other'
  await page.press('Link')
  await page.sees('A colleague has changed this meanwhile')
  expect(crash.ticket.third_party_issue_id).toBe('other')

  // With the colleague's ticket gone, the same dialog can link without being opened again.
  crash.ticket.third_party_issue_id = ''
  await page.press('Link')
  await vi.waitFor(() =>
    expect(callbacks.onLinkTicketSuccess).toHaveBeenCalledWith({ id, key, url }, 'Game bugs'),
  )
  expect(crash.ticket.third_party_issue_key).toBe(key)
})

test('a ticket type with a choice that has no options shows an error', async () => {
  const { open, ada, CrashTicket } = await startWithTracker()
  const page = await open(<CrashTicket />, { as: ada })
  await page.types('*Issue type', 'Certification')
  await page.choose('Certification report')
  await page.sees('Some input fields are not configured yet')
  // The state is polled because the button may be disabled a moment after the error appears.
  // Either way of marking it as disabled counts.
  await expect
    .poll(() => document.querySelector('footer button')?.matches('[disabled], [aria-disabled=true]'))
    .toBe(true)
})

/**
 * Adds a play session and one piece of feedback to the shared setup. The feedback belongs to the
 * same build as the crash.
 */
async function startWithFeedback() {
  const started = await startWithTracker()
  const { world, ada, comet, build, tracked, ofGame } = started
  const session = addPlaySession(world, build.row, ada)
  const feedback = addFeedback(world, session, { title: 'It leaves', description: 'Without me.' })
  // A copy, so a test that later changes the feedback in the world doesn't change what the dialog
  // was given.
  const issue = { ...feedback, files: [] }
  // Only the game has to be loaded, since the feedback is passed in directly.
  function FeedbackTicket() {
    const game = useAnswer(useGame(), ofGame).data
    const place = { gameVersionId: build.row.game_version_id, buildId: build.id, sessionId: session.id }
    return game && <JiraFeedbackTicketModal {...tracked} {...place} game={game} issue={issue} />
  }
  return { ...started, comet, feedback, FeedbackTicket }
}

test('feedback gets a new ticket, and can then be linked to another one', async () => {
  const { world, open, ada, comet, sent, callbacks, feedback, FeedbackTicket } = await startWithFeedback()
  const page = await open(<FeedbackTicket />, { as: ada })
  await page.press('Create')
  await vi.waitFor(() => expect(callbacks.onCreateTicketSuccess).toHaveBeenCalledOnce())
  const [ticket] = sent('POST', `feedbacks/${feedback.id}/thirdpartyplatforms/atlassian`)
  // No type was chosen here, so 10001 is the type that the dialog starts with.
  expect(ticket).toMatchObject({ issue_summary: 'It leaves', issue_type: '10001' })
  // A dot doesn't match a line break, so the version and the build must each fill one line. The
  // empty line before the heading comes from two breaks: one ends the build's line, the other is
  // put before 'h4.'.
  expect(ticket!['description']).toMatch(
    /^Version name: \[1\.0\|.*\nBuild name: \[comet-1\|.*\n\nh4\.Issue description\nWithout me\.$/,
  )
  expect(feedbackProjectsOf(world).get(comet.id)).toMatchObject({ third_party_project_id: '10001' })

  // The ticket created above took GAME-1, so this one becomes GAME-2.
  addIssue(world, 'Ferries')
  await page.press('Link ticket')
  await page.types('Jira ticket', 'ferries')
  await page.choose('GAME-2 Ferries')
  await page.press('Link')
  await vi.waitFor(() => expect(callbacks.onLinkTicketSuccess).toHaveBeenCalledOnce())
  // The later link replaces the first ticket, because this member made both.
  expect(feedback.third_party_issue_key).toBe('GAME-2')
})

test.each(['Create', 'Link'])(
  'feedback keeps the ticket that a colleague has given it: %s',
  async (action) => {
    const { world, open, ada, feedback, FeedbackTicket } = await startWithFeedback()
    addIssue(world, 'Ferries')
    const page = await open(<FeedbackTicket />, { as: ada })
    // Waits until the dialog is ready, so that the colleague's change comes after it has loaded.
    await page.find('Create')
    if (action === 'Link') {
      await page.press('Link ticket')
      await page.types('Jira ticket', 'ferries')
      await page.choose('GAME-1 Ferries')
    }
    // Set last, just before the press, so the dialog can learn of it only from the check that the
    // press starts.
    feedback.third_party_issue_id = 'theirs'
    await page.press(action)
    await page.sees('A colleague has changed this meanwhile')
    expect(feedback.third_party_issue_id).toBe('theirs')
    // 'Ferries' is the only ticket: a refused 'Create' must not leave a new one behind in the
    // tracker.
    expect(trackerOf(world).issues).toHaveLength(1)
  },
)

// Runs for crashes and for feedback, whose setup includes the crash dialog as well.
test.each(['CrashTicket', 'FeedbackTicket'] as const)(
  'if the response to a new ticket is lost, the next press links it instead of creating another one: %s',
  async (name) => {
    const started = await startWithFeedback()
    const { studio, world, open, ada, callbacks } = started
    // JSX takes a name for a component only if it starts with a capital letter.
    const Dialog = started[name]
    const page = await open(<Dialog />, { as: ada })
    await page.find('Create')
    // The studio handles the request but its response is cut before the first byte. The dialog
    // sees a failure although the ticket exists.
    studio.faults.next('POST *thirdpartyplatforms/atlassian', { cutAfterBytes: 0 })
    await page.press('Create')
    // Waits for the ticket itself, since the dialog has no success to show.
    await vi.waitFor(() => expect(trackerOf(world).issues).toHaveLength(1))
    expect(callbacks.onCreateTicketSuccess).not.toHaveBeenCalled()
    await page.press('Create')
    await vi.waitFor(() => expect(callbacks.onCreateTicketSuccess).toHaveBeenCalled())
    expect(trackerOf(world).issues).toHaveLength(1)
    // The web link hangs on the ticket from the first press, so the second press found that one
    // again.
    expect([...webLinksOf(world).keys()]).toEqual([trackerOf(world).issues[0]!.id])
  },
)

test('an account is linked with the code from the sign-in and the chosen site', async () => {
  const { studio, open, ada, crash } = await startWithTracker()
  // One mock records the three callbacks by name, so their order can be checked as well as their
  // number.
  const told = vi.fn<(what: string) => void>()
  const connect = (
    <>
      <JiraConnectModal
        namespace={ada.namespace}
        clientId="hub"
        close={() => told('close')}
        onLinkAccountSuccess={() => told('linked')}
        onLinkAccountError={() => told('failed')}
      />
      <JiraTicketLink
        namespace={ada.namespace}
        thirdPartyIssueKey="GAME-1"
        thirdPartyIssueUrl="https://northlight.tracker.example/browse/GAME-1"
      />
    </>
  )
  // This address has a code but no platform, so no account may be linked.
  const page = await open(connect, { as: ada, at: '/crashes?code=1' })
  await page.sees('You have to authorize')
  expect(studio.requests.some(({ method, path }) => method === 'POST' && path.includes('/platforms/'))).toBe(
    false,
  )

  const at = '/crashes?code=1&platform=atlassian'
  // The first try with a complete address is refused, which must reach onLinkAccountError and
  // nothing else.
  studio.faults.next('POST *platforms/atlassian', { status: 400 })
  await open(connect, { as: ada, at })
  await vi.waitFor(() => expect(told.mock.calls).toEqual([['failed']]))

  // The fault was used up by the last try, so the same address now succeeds.
  await open(connect, { as: ada, at })
  // The list shows the first site until it is opened. Picking the second one proves that the
  // choice is used and not the default.
  await page.press('Northlight')
  await page.press('Northlight publishing')
  await page.press('Continue')
  await page.sees('Your account has been linked')
  // The ticket is on the other site, so there is no link to it.
  await page.sees('Linked')
  // Success is told once, after the choice of the site and not already when the code was accepted.
  expect(told.mock.calls).toEqual([['failed'], ['linked']])
  expect(crash.ticket.third_party_issue_id).toBe('')
})

test('issues can be resolved once each has a version, and older versions are not offered', async () => {
  const { world, open, ada, comet, crash } = await startWithTracker()
  // Both names contain '1.1', so the search text alone would find both. Only the age differs: one
  // version is 900 days old, the other is new.
  for (const [name, daysAgo] of [
    ['1.1 old', 900],
    ['1.1', 0],
  ] as const)
    comet.version(name).row.created_at = world.time(daysAgo)
  const onSelect = vi.fn<(choices: ReadonlyMap<string, object>) => void>()
  // The route is needed because the version search takes the game's id from the address.
  const resolve = (
    <Routes>
      <Route
        path=":gameId"
        element={
          <JiraResolveModal
            isCrashType
            namespace={ada.namespace}
            issueList={new Map([[crash.issueId, { title: MESSAGE }]])}
            onSelectedVersionList={onSelect}
            onClose={() => {}}
          />
        }
      />
    </Routes>
  )
  const page = await open(resolve, { as: ada, at: `/${comet.id}` })
  await page.types('Search', '1.1')
  await page.press('1.1')
  await page.press('Next')
  // The callback gets a map from issue to version; spreading it gives pairs that can be compared.
  expect([...onSelect.mock.calls[0]![0]]).toEqual([
    [crash.issueId, expect.objectContaining({ label: '1.1' })],
  ])
  // The old version was made before the one in which the crash was found, so the start time keeps
  // it out.
  expect(document.body.textContent).not.toContain('1.1 old')
})
