/** Shows whether a channel is open to everybody in the studio, and whether people from outside may join. */
import { GlobeIcon, LinkVariantIcon, LockedLinkIcon, LockIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'

interface VisibleChannel {
  public: boolean
  external_share?: boolean
}

interface ChannelVisibilityIconProps {
  channel: VisibleChannel
  size: number
}

export function ChannelVisibilityIcon({ channel, size }: ChannelVisibilityIconProps) {
  const [Open, Closed] = channel.external_share ? [LinkVariantIcon, LockedLinkIcon] : [GlobeIcon, LockIcon]
  return channel.public ? <Open size={size} /> : <Closed size={size} />
}

export function describeVisibility(channel: VisibleChannel & { type: string }): string {
  const { public: isPublic, external_share: isShared, type } = channel
  if (isShared) {
    return isPublic
      ? t('AppComponent.discovery.publicShareDistributionChannel')
      : t('AppComponent.discovery.privateShareDistributionChannel')
  }
  if (type === 'playtest') {
    return isPublic
      ? t('AppComponent.discovery.publicPlaytestChannel')
      : t('AppComponent.discovery.privatePlaytestChannel')
  }
  return isPublic
    ? t('AppComponent.discovery.publicDistributionChannel')
    : t('AppComponent.discovery.privateDistributionChannel')
}
