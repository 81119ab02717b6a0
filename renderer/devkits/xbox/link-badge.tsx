import { DevkitBadge } from '../kit/badges.tsx'
import type { PollState } from '../kit/poll.ts'
import type { XboxLink } from './link.ts'

export const isAsking = ({ data, failure }: PollState<XboxLink | null>): boolean =>
  data === undefined && !failure

export function LinkBadge({ link }: { link: PollState<XboxLink | null> }) {
  if (isAsking(link)) return <DevkitBadge>CONNECTING</DevkitBadge>
  return link.data ? <DevkitBadge isGood>ONLINE</DevkitBadge> : <DevkitBadge>OFFLINE</DevkitBadge>
}
