import { calculateDaysDifference } from '../foundation/dates/dates.ts'
import type { SubscribedEvents } from '../page-shell/events/events.ts'
import type { BannerType } from '../widgets/screen/screen.ts'

export type Banner = SubscribedEvents['releaseBanner']['messages'][number]['payload']

/** Banners of other kinds are skipped: the studio may send kinds that only newer hubs can show. */
const KINDS: readonly string[] = [
  'post-release',
  'pre-release',
  'maintenance',
  'incident',
  'info',
] satisfies BannerType[]

const SHOWN_DAYS = 3

const idsOfWithdrawn = (banners: readonly Banner[]): string[] =>
  banners.flatMap(({ is_active, banner_id }) => (is_active ? [] : [banner_id]))

const isTimely = ({ message_type, created_at }: Banner): boolean =>
  KINDS.includes(message_type) && calculateDaysDifference(created_at) < SHOWN_DAYS

/**
 * Merges the known banners with the newest ones. Drops the withdrawn, closed and outdated ones, and returns the oldest
 * first.
 */
export function chooseBanners(
  known: readonly Banner[],
  newest: readonly Banner[],
  closed: readonly string[],
): Banner[] {
  const goneNow = [...idsOfWithdrawn(newest), ...closed]
  // The newest messages may show a banner again that was withdrawn earlier.
  const goneBefore = new Set([...idsOfWithdrawn(known), ...goneNow])
  const counting = [
    ...newest.filter(({ banner_id }) => !goneNow.includes(banner_id)),
    ...known.filter(({ banner_id }) => !goneBefore.has(banner_id)),
  ]
  const byId = new Map(counting.filter(isTimely).map((banner) => [banner.banner_id, banner]))
  return [...byId.values()].sort((a, b) => Date.parse(a.created_at) - Date.parse(b.created_at))
}
