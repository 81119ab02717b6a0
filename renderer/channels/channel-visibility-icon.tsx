import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import { GlobeIcon, LinkVariantIcon, LockedLinkIcon, LockIcon } from '../icons/core/core-icons.ts'

interface ChannelVisibilityIconProps {
  channel: Pick<ChannelDetail, 'public' | 'external_share'>
  size: number
}

/** For everybody in the studio or for some, and whether people from outside may join them. */
export function ChannelVisibilityIcon({ channel, size }: ChannelVisibilityIconProps) {
  const [Open, Closed] = channel.external_share ? [LinkVariantIcon, LockedLinkIcon] : [GlobeIcon, LockIcon]
  return channel.public ? <Open size={size} /> : <Closed size={size} />
}
