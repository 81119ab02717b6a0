/*
 * Shows the result after a ticket was linked: its key, and a button that opens its address in a
 * new tab. It holds no state and makes no requests, so the issue passed in must already contain
 * the new link.
 */
import type { Issue } from '../../shared/api/crash-issues/records.ts'
import { OpenTabIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { Button, Dialog, DialogBody, DialogHeader, Property, PropertyList } from '../widgets/screen/screen.ts'

/**
 * Just two fields of the issue are needed, so a caller can pass a small object instead of a whole
 * issue.
 */
interface JiraLinkIssueSuccessModalProps {
  issue: Pick<Issue, 'third_party_issue_key' | 'third_party_issue_url'>
  close(): void
}

/** Confirms that a ticket was linked, with a button that opens it. */
export const JiraLinkIssueSuccessModal = ({ issue, close }: JiraLinkIssueSuccessModalProps) => (
  <Dialog
    className="jiraLinkIssueSuccessModal"
    dialogHeader={<DialogHeader title={t('jiraLinkIssueSuccessModal.title')} onClose={close} />}
    dialogBody={
      <DialogBody>
        <h3>Successfully linked</h3>
        <p>{t('jiraLinkIssueSuccessModal.subtitle')}</p>
        <PropertyList>
          <Property name={t('jiraLinkIssueSuccessModal.jiraTicket')}>
            {issue.third_party_issue_key}
            <Button
              buttonVariant="link"
              title="Open the ticket"
              icon={<OpenTabIcon size={16} />}
              href={issue.third_party_issue_url}
              target="_blank"
            />
          </Property>
        </PropertyList>
      </DialogBody>
    }
  />
)
