import type { ChannelDetail } from '../../shared/api/channels/records.ts'

/** How many people may see a private channel, directly or through a group. */
export const countAccess = ({ viewers, groups }: ChannelDetail): number =>
  (groups ?? []).reduce((count, { member_count }) => count + (member_count ?? 0), viewers?.length ?? 0)
