/*
 * Shows a ticket as a link or, if it belongs to another site, as plain text with a tooltip. The
 * member's linked resources are shared state: a link that finds them missing requests them, and
 * the answer then decides what is drawn.
 */
import { useEffect, useEffectEvent, useId } from 'react'

import { THIRD_PARTY_PLATFORM_ID } from '../../shared/api/linked-accounts/records.ts'
import { useLinkedAccountResources } from '../foundation/state/state.ts'
import { useFetchLinkedAccountResources } from '../page-shell/data/replies/linked-accounts.ts'
import { t } from '../texts/texts.ts'
import { CorelibTooltip, ExternalLink } from '../widgets/screen/screen.ts'

interface JiraTicketLinkProps {
  namespace: string
  thirdPartyIssueKey: string
  thirdPartyIssueUrl: string
  className?: string
}

/**
 * A link to the ticket. If the ticket is on another site than the member has chosen, they can't open it, and there is
 * only a text.
 */
export function JiraTicketLink(props: JiraTicketLinkProps) {
  const { namespace, thirdPartyIssueKey, thirdPartyIssueUrl, className } = props
  const [resources, keepResources] = useLinkedAccountResources()
  const { fetchData } = useFetchLinkedAccountResources()
  const tooltipId = useId()
  // Null means not loaded yet. Until then the site is undefined, and the normal link is drawn.
  const isUnknown = resources === null

  const read = useEffectEvent(() => {
    const asked = { namespace, platformId: THIRD_PARTY_PLATFORM_ID.atlassian }
    // Several links may ask at the same time. The first answer is kept, and later ones don't
    // replace it.
    void fetchData(asked, { onSuccess: (found) => keepResources((known) => known ?? found) })
  })
  useEffect(() => {
    if (isUnknown) read()
  }, [isUnknown])

  const site = resources?.selectedResource.url
  // Compares by prefix, so the ticket's address has to begin with exactly the text of the selected
  // site's address.
  if (site && !thirdPartyIssueUrl.startsWith(site)) {
    const issueKey = thirdPartyIssueKey
    return (
      <CorelibTooltip id={tooltipId} content={t('jiraTicketLink.linkedOnAnotherSite', { issueKey })}>
        <span className={className}>{t('jiraTicketLink.text')}</span>
      </CorelibTooltip>
    )
  }
  return (
    <ExternalLink isExternal to={thirdPartyIssueUrl} className={className}>
      {thirdPartyIssueKey}
    </ExternalLink>
  )
}
