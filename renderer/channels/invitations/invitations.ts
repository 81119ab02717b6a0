/** Dialogs that share a channel's link, list its subscribers and invite others by mail. */
export { InviteUserGroupDialog } from './invite-user-group-dialog.tsx'
export { ShareInviteDialog } from './share-invite-dialog.tsx'
