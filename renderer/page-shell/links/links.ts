/** Links of the hub's own scheme: they are taken at any time, and followed once a member has signed in. */
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { GameListContentLoading } from '../game-choice/game-list.tsx'
import type { PageFeature } from '../page-feature.tsx'

export { ChannelInvitationNotGrantedAccessDialog, LinkFollower } from './link-follower.tsx'
export { usePendingRedirectCommand, useRedirectManager } from './pending-link.ts'

export const links: PageFeature = {
  routes: [{ path: menus.openingLink, Component: GameListContentLoading }],
}
