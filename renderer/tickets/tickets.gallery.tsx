/*
 * Shows the ticket dialogs, the ticket link and the sign-in dialogs side by side with sample data.
 * Each example is wrapped in its own router, query client and scripted backend, so nothing cached
 * for one can appear in another. The backend replies from the table of answers, and the callbacks
 * do nothing, so a dialog stays in view whatever is pressed.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'
import { MemoryRouter, Route, Routes } from 'react-router'
import { QueryClientProvider } from '@tanstack/react-query'

import { makeQueryClient } from '../foundation/backend/query-client.ts'
import { APIAsyncParamContext } from '../foundation/bridge/api-async-param.tsx'
import { Section } from '../gallery/sheet.tsx'
import { scriptBackend } from '../page-shell/data/scripted-backend.ts'
import { DialogRootElement } from '../widgets/screen/screen.ts'
import { Stage } from '../widgets/stage.tsx'
import { answers, sampleCrashEvent, crashIssue, sampleGame, site } from './samples/tracker.ts'
import { SelectAtlassianSiteModal } from './sign-in/select-site-modal.tsx'
import {
  JiraConnectModal,
  JiraCrashTicketModal,
  JiraFeedbackTicketModal,
  JiraLinkIssueSuccessModal,
  JiraResolveModal,
  JiraTicketLink,
} from './tickets.tsx'

/**
 * Stands in for the callbacks, since no page around the dialogs would react to them.
 */
const nothing = () => {}

/** Shows a dialog on a stage of its own, with sample responses from the tracker. */
function Shown({ height = 340, children }: { height?: number; children: ReactNode }) {
  // The initializer runs once, so the backend stays the same when the example renders again.
  const [{ apiAsyncParam }] = useState(() => scriptBackend(answers))
  // The function itself is passed, and React calls it for the first render only. A new client on
  // each render would drop the cached answers.
  const [client] = useState(makeQueryClient)
  // The stage hands over its element, which is provided as the root for dialogs. Several can then
  // be open on one sheet, each within its own stage.
  const stage = (
    <Stage height={height}>
      {(element) => <DialogRootElement.Provide value={element}>{children}</DialogRootElement.Provide>}
    </Stage>
  )
  // The address is '/harbor' and the route names that part gameId. The version search in the
  // resolve dialog reads it from there; without the route it would search with an empty id.
  return (
    <MemoryRouter initialEntries={[`/${sampleGame.id}`]}>
      <QueryClientProvider client={client}>
        <APIAsyncParamContext value={apiAsyncParam}>
          <Routes>
            <Route path=":gameId" element={stage} />
          </Routes>
        </APIAsyncParamContext>
      </QueryClientProvider>
    </MemoryRouter>
  )
}

/**
 * The props that the crash dialog and the feedback dialog have in common.
 */
const tickets = {
  platformId: 'atlassian',
  namespace: 'northlight',
  game: sampleGame,
  onClose: nothing,
  onCreateTicketSuccess: nothing,
  onLinkTicketSuccess: nothing,
}
/**
 * The description has a line break, so the sample covers text of more than one line.
 */
const feedback = {
  id: 'feedback',
  title: 'The ferry leaves without me',
  description: 'I stood on the pier.\nIt left.',
  files: [{ filepath: 'session.webm', download_url: 'https://files.example/video' }],
}

/**
 * The two ticket forms get tall stages because they have many fields. The address has no code, so
 * the sign-in dialog sends no request to link an account.
 */
export default function TicketsGallery() {
  return (
    <>
      <Section title="Ticket of a crash">
        <Shown height={1500}>
          <JiraCrashTicketModal {...tickets} crashIssue={crashIssue} crashEvent={sampleCrashEvent} />
        </Shown>
      </Section>
      <Section title="Ticket of players’ feedback">
        <Shown height={1100}>
          <JiraFeedbackTicketModal
            {...tickets}
            issue={feedback}
            customBuildDescription={() => feedback.description}
            customBuildWebLinkUrl={(baseUrl) => baseUrl}
          />
        </Shown>
      </Section>
      <Section title="Linked">
        <Shown height={60}>
          <JiraTicketLink
            namespace="northlight"
            thirdPartyIssueKey={crashIssue.third_party_issue_key}
            thirdPartyIssueUrl={crashIssue.third_party_issue_url}
          />
        </Shown>
        <Shown>
          <JiraLinkIssueSuccessModal issue={crashIssue} close={nothing} />
        </Shown>
      </Section>
      <Section title="Resolve">
        <Shown>
          <JiraResolveModal
            isCrashType
            namespace="northlight"
            issueList={new Map([['hull', { title: crashIssue.exception_message }]])}
            onSelectedVersionList={nothing}
            onClose={nothing}
          />
        </Shown>
      </Section>
      <Section title="Sign-in">
        <Shown>
          <JiraConnectModal
            namespace="northlight"
            clientId="hub"
            close={nothing}
            onLinkAccountSuccess={nothing}
            onLinkAccountError={nothing}
          />
        </Shown>
        <Shown>
          <SelectAtlassianSiteModal
            accessibleResources={[site('Northlight'), site('Publishing')]}
            onContinue={nothing}
          />
        </Shown>
      </Section>
    </>
  )
}
