import type { ReactNode } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useAskAgain } from '../../foundation/backend/backend.ts'
import { formatDuration, formatPrefferedDateFormat } from '../../foundation/dates/dates.ts'
import { useMember, usePreferredDateFormat } from '../../foundation/state/state.ts'
import { useChannelLatestBuild } from '../../page-shell/data/channels.ts'
import { useChannelMetricById } from '../../page-shell/data/tenant.ts'
import { useUserById } from '../../page-shell/data/users.ts'
import { t } from '../../texts/texts.ts'
import { Button, Note, Property, PropertyList } from '../../widgets/screen/screen.ts'
import { StatisticsTable } from './statistics-table.tsx'
import styles from './statistics.module.css'

interface StatisticsProps {
  channel: ChannelDetail
}

/** Shows the channel's owner, and how often its builds are downloaded and played. */
export function ChannelStatisticsTab({ channel }: StatisticsProps) {
  const { namespace } = useMember()
  const { data: metrics, isLoading, error } = useChannelMetricById({ namespace, channelId: channel.id })
  const askAgain = useAskAgain()
  const latestBuild = useLatestBuild(channel)
  const hasNoBuild = latestBuild === null
  const members = metrics?.user_play_time ?? []

  return (
    <div className={styles.statistics}>
      <div className={styles.cards}>
        {error && (
          <Note type="error">
            The statistics could not be read.{' '}
            <Button buttonVariant="text" buttonSize="small" onClick={askAgain}>
              Refresh
            </Button>
          </Note>
        )}
        <ChannelCard channel={channel} latestBuild={latestBuild} />
        <Card title={t('Statistics.card.label.download')}>
          <Property name={t('Statistics.card.details.title.downloaded')}>
            {t('Statistics.card.label.channel.downloadTimes', countOf('download', metrics?.download_count))}
          </Property>
          <Property name={t('Statistics.card.details.title.averageDownloadTime')}>
            {formatDuration(metrics?.avg_download_time ?? '')}
          </Property>
          <Property name={t('Statistics.card.details.title.mostDownloadedTime')}>
            {hasNoBuild ? (
              <NoBuild />
            ) : (
              t('Statistics.card.label.channel.mostDownloadedTimeValue', {
                build: metrics?.most_downloaded_build_name ?? '',
                ...countOf('download', metrics?.most_downloaded_build_count),
              })
            )}
          </Property>
        </Card>
        <Card title={t('Statistics.card.label.play')}>
          <Property name={t('Statistics.card.details.title.played')}>
            {t('Statistics.card.label.channel.playTime', countOf('play', metrics?.play_count))}
          </Property>
          <Property name={t('Statistics.card.details.title.averagePlayedTime')}>
            {formatDuration(metrics?.avg_play_time ?? '')}
          </Property>
          <Property name={t('Statistics.card.details.title.totalPlayedTime')}>
            {formatDuration(metrics?.total_play_time ?? '')}
          </Property>
          <Property name={t('Statistics.card.details.title.mostPlayedBuild')}>
            {hasNoBuild ? (
              <NoBuild />
            ) : (
              t('Statistics.card.label.channel.mostPlayedBuildValue', {
                build: metrics?.most_played_build_name ?? '',
                ...countOf('played', metrics?.most_played_build_count),
              })
            )}
          </Property>
        </Card>
      </div>
      <StatisticsTable data={members} isLoading={isLoading} isTableDataExist={members.length > 0} />
    </div>
  )
}

/** Returns the number under the name that the text uses for it, and as `count`, which selects the plural form. */
const countOf = <Name extends string>(name: Name, count = 0) =>
  ({ [name]: count, count }) as Record<Name | 'count', number>

/** The build's name. Null if the channel has no build, and empty while loading. */
function useLatestBuild({ game_id: gameId, id: channelId }: ChannelDetail): string | null {
  const { namespace } = useMember()
  const { data } = useChannelLatestBuild({ namespace, gameId, channelId })
  if (!data) return data === null ? null : ''
  return data.build_name || data.id.split('-')[0]!
}

function ChannelCard({ channel, latestBuild }: StatisticsProps & { latestBuild: string | null }) {
  const { namespace } = useMember()
  const { isUKDateFormat } = usePreferredDateFormat()
  const { data: owner } = useUserById({ namespace, userId: channel.created_by })
  const dayOf = (date: string) => formatPrefferedDateFormat({ date, isUKFormat: isUKDateFormat })
  return (
    <Card
      title={t('Statistics.card.label.channel')}
      foot={
        <>
          <span>{t('Statistics.card.footer.totalMembers', { name: owner?.displayName ?? '' })}</span>
          <span>{t('Statistics.card.footer.createdAt', { date: dayOf(channel.created_at) })}</span>
        </>
      }
    >
      <Property name={t('Statistics.card.details.title.lastUpdate')}>{dayOf(channel.updated_at)}</Property>
      <Property name={t('Statistics.card.details.title.latestBuild')}>{latestBuild ?? <NoBuild />}</Property>
    </Card>
  )
}

interface CardProps {
  title: string
  foot?: ReactNode
  children: ReactNode
}

const Card = ({ title, foot, children }: CardProps) => (
  <section className={styles.card}>
    <h2 className={styles.title}>{title}</h2>
    <PropertyList>{children}</PropertyList>
    {foot && <footer className={styles.foot}>{foot}</footer>}
  </section>
)

const NoBuild = () => <span className={styles.noBuild}>{t('Statistics.card.label.channel.noBuild')}</span>
