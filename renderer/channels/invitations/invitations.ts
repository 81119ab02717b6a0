/** How people come to a channel: a link for everybody, mails for a few, and who is there already. */
export { InviteUserGroupDialog } from './invite-user-group-dialog.tsx'
export { ShareInviteDialog } from './share-invite-dialog.tsx'
