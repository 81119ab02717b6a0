/** Tickets in the studio's issue tracker for crashes and feedback. */
export { JiraCrashTicketModal } from './crash-ticket.tsx'
export { JiraFeedbackTicketModal } from './feedback-ticket.tsx'
export { JiraTicketLink } from './jira-ticket-link.tsx'
export { JiraLinkIssueSuccessModal } from './link-success-modal.tsx'
export { JiraResolveModal } from './resolve/resolve-modal.tsx'
export { JiraConnectModal } from './sign-in/connect-modal.tsx'
