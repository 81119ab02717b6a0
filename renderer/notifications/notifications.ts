/** The bell in the top bar, with the member's news and their invitations to channels. */
import { NotificationPanel } from '../page-shell/frame/places.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { NotificationBell } from './notification-bell.tsx'

export const notifications: PageFeature = { parts: [fill(NotificationPanel, NotificationBell)] }
