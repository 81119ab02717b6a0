/** Tickets of the studio's issue tracker, made of crashes and of feedback. */
export { JiraTicketLink } from './jira-ticket-link.tsx'
