import clsx from 'clsx'
import { memo, useId } from 'react'
import { Link } from 'react-router'

import type { Channel } from '../../../shared/api/channels/records.ts'
import type { Platform } from '../../../shared/api/builds/records.ts'
import { formatPrefferedDateFormat, TIME_NO_SECOND_FORMAT } from '../../foundation/dates/dates.ts'
import { PlatformSymbol, usePlatformHelper } from '../../foundation/platforms/platforms.ts'
import { usePreferredDateFormat } from '../../foundation/state/state.ts'
import { linkToChannel } from '../../foundation/vocabulary/hub-routes.ts'
import { ChannelVisibilityIcon, describeVisibility } from '../../page-shell/channel-visibility.tsx'
import { t } from '../../texts/texts.ts'
import {
  Badge,
  BadgeSize,
  BadgeStyles,
  Button,
  ButtonVariant,
  CorelibTooltip,
} from '../../widgets/screen/screen.ts'
import styles from './discovery.module.css'

/** More than a card can show. Without a limit, one word of 100,000 letters would block the page. */
const MOST_DESCRIPTION = 1000

interface DiscoveryCardProps {
  channel: Channel
  /** To look up the channel's platform ids. */
  platformList: readonly Platform[]
  isJoined: boolean
  isJoiningChannel: boolean
  onClickJoin(channel: Channel): void
}

/** A channel to which the member can subscribe. Memoised, so that scrolling only renders new cards. */
export const DiscoveryCard = memo(function DiscoveryCard(props: DiscoveryCardProps) {
  const { channel, platformList, isJoined, isJoiningChannel, onClickJoin } = props
  return (
    <article
      className={clsx(
        styles.card,
        isJoined ? styles.isJoined : 'hollowArea',
        channel.archived && styles.isArchived,
      )}
    >
      <Link {...linkToChannel(channel)} className={styles.body}>
        <span className={styles.head}>
          <b className={styles.name}>{channel.name}</b>
          <StatusBadge channel={channel} />
        </span>
        <span className={styles.description}>{channel.description.slice(0, MOST_DESCRIPTION)}</span>
        {channel.playtest && <PlaytestTimes playtest={channel.playtest} />}
        <Platforms ids={channel.platforms ?? []} platformList={platformList} />
      </Link>
      <footer className={styles.foot}>
        <Visibility channel={channel} />
        {t('AppComponent.discovery.totalMembers', {
          total: channel.member_count ?? 0,
          count: channel.member_count ?? 0,
        })}
        <Button
          className={styles.join}
          buttonVariant={isJoined ? ButtonVariant.secondary : ButtonVariant.primary}
          disabled={isJoined}
          isLoading={isJoiningChannel}
          onClick={() => onClickJoin(channel)}
        >
          {isJoined ? t('AppComponent.discovery.subscribed') : t('AppComponent.discovery.subscribe')}
        </Button>
      </footer>
    </article>
  )
})

const playtestBadges = new Map([
  ['open', { label: t('AppComponent.common.open'), look: BadgeStyles.deepBlue }],
  ['upcoming', { label: t('AppComponent.common.upcoming'), look: BadgeStyles.yellow }],
  ['in_progress', { label: t('AppComponent.common.inProgress'), look: BadgeStyles.green }],
  ['completed', { label: t('AppComponent.common.completed'), look: BadgeStyles.base }],
])

function StatusBadge({ channel }: { channel: Channel }) {
  if (channel.archived) return <Badge>{t('AppComponent.common.archivedChannel')}</Badge>
  const badge = channel.playtest && playtestBadges.get(channel.playtest.state)
  return badge && <Badge className={badge.look}>{badge.label}</Badge>
}

function PlaytestTimes({ playtest }: { playtest: NonNullable<Channel['playtest']> }) {
  const { isUKDateFormat } = usePreferredDateFormat()
  const times = [
    ['Start:', playtest.start_time],
    ['End:', playtest.end_time],
  ] as const
  return (
    <span className={styles.times}>
      {times.map(([name, date]) => (
        <span key={name} className={styles.time}>
          {date && (
            <>
              {name}{' '}
              <b>
                {formatPrefferedDateFormat({
                  date,
                  isUKFormat: isUKDateFormat,
                  extraFormat: TIME_NO_SECOND_FORMAT,
                  hasCommaSeparator: true,
                })}
              </b>
            </>
          )}
        </span>
      ))}
    </span>
  )
}

const MOST_PLATFORMS = 5

function Platforms({ ids, platformList }: { ids: readonly number[]; platformList: readonly Platform[] }) {
  const { getPlatformName } = usePlatformHelper()
  return (
    <span className={styles.platforms}>
      {ids.slice(0, MOST_PLATFORMS).map((id) => {
        const name = platformList.find((platform) => platform.id === id)?.name.replace('-editor', '')
        return (
          name && (
            <span key={id} title={getPlatformName(name)}>
              <PlatformSymbol platform={name} size={16} />
            </span>
          )
        )
      })}
      {ids.length > MOST_PLATFORMS && <Badge size={BadgeSize.xs}>+{ids.length - MOST_PLATFORMS}</Badge>}
    </span>
  )
}

function Visibility({ channel }: { channel: Channel }) {
  return (
    <CorelibTooltip id={useId()} content={describeVisibility(channel)} place="top">
      <ChannelVisibilityIcon channel={channel} size={16} />
    </CorelibTooltip>
  )
}
