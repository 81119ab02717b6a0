import { ExternalLink } from '../widgets/screen/screen.ts'

interface JiraTicketLinkProps {
  namespace: string
  thirdPartyIssueKey: string
  thirdPartyIssueUrl: string
  className?: string
}

export const JiraTicketLink = ({
  thirdPartyIssueKey,
  thirdPartyIssueUrl,
  className,
}: JiraTicketLinkProps) => (
  <ExternalLink isExternal to={thirdPartyIssueUrl} className={className}>
    {thirdPartyIssueKey}
  </ExternalLink>
)
