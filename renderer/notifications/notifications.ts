/** The bell in the top bar: what has happened meanwhile, and who invites the member to their channels. */
import { NotificationPanel } from '../page-shell/frame/places.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { NotificationBell } from './notification-bell.tsx'

export const notifications: PageFeature = { parts: [fill(NotificationPanel, NotificationBell)] }
