/** Links with the hub's own scheme. They are accepted at any time, and followed once a member is signed in. */
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { GameListContentLoading } from '../game-choice/game-list.tsx'
import type { PageFeature } from '../page-feature.tsx'

export { ChannelInvitationNotGrantedAccessDialog, LinkFollower } from './link-follower.tsx'
export { usePendingRedirectCommand, useRedirectManager } from './pending-link.ts'

export const links: PageFeature = {
  routes: [{ path: menus.openingLink, Component: GameListContentLoading }],
}
