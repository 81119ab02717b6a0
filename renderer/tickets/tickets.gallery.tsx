import { Section } from '../gallery/sheet.tsx'
import { JiraTicketLink } from './tickets.tsx'

export default function TicketsGallery() {
  return (
    <Section title="Ticket of a crash">
      <JiraTicketLink
        namespace="harbor"
        thirdPartyIssueKey="GAME-12"
        thirdPartyIssueUrl="https://tracker.example/browse/GAME-12"
      />
    </Section>
  )
}
