import { useMemo } from 'react'
import type { ComponentProps } from 'react'

import { ChannelPlaytestState } from '../../shared/api/channels/records.ts'
import type { PlaytestReport } from '../../shared/api/channels/records.ts'
import { TrackCards } from '../channels/channel-frame/channel-frame.tsx'
import type { OpenChannel } from '../channels/channel-frame/channel-frame.tsx'
import { usePlaytestLauncher } from '../playtest-launcher/playtest-launcher.ts'
import { t } from '../texts/texts.ts'
import { EmptyState, FailedState, LoadingState } from '../widgets/screen/screen.ts'
import styles from './playtests.module.css'
import type { PlaytestReports } from './report/use-playtest-reports.ts'

interface PlaytestTracksProps {
  open: OpenChannel
  reports: PlaytestReports
}

const unknown = { stabilityRate: 0, sessions: 0, crashes: 0, bugs: 0 }

const describeReport = (report: PlaytestReport) => ({
  stabilityRate: report.stability_rate,
  sessions: report.session_count,
  crashes: report.crash_count,
  bugs: report.feedback_count,
  isLoading: false,
})

/** The builds that the playtest has taken from its distribution channel. */
export function PlaytestTracks({ open, reports }: PlaytestTracksProps) {
  const state = open.channel.playtest?.state
  const { overrideFor, dialog } = usePlaytestLauncher()
  // These objects keep their identity until the numbers change, so that cards do not render again for nothing.
  const { data, isLoading } = reports
  const numbers = useMemo(
    () => new Map(data.map((report) => [report.track_id, describeReport(report)])),
    [data],
  )
  const pending = useMemo(() => ({ ...unknown, isLoading }), [isLoading])

  return (
    <section className={styles.tracks}>
      <h2>{t('playtestPage.tracks')}</h2>
      <TrackRow
        open={open}
        describe={(track) => ({
          actionOverride: state === ChannelPlaytestState.in_progress ? overrideFor(track) : undefined,
          disableBrowse: state === ChannelPlaytestState.completed,
          playtestReport: numbers.get(track.id) ?? pending,
        })}
      />
      {dialog}
    </section>
  )
}

function TrackRow({ open, describe }: ComponentProps<typeof TrackCards>) {
  const { list, tokens, hasFailed, readAgain } = open.tracks
  if (!list && hasFailed) return <FailedState title="Tracks could not be read" onRefresh={readAgain} />
  if (list?.length === 0) {
    return <EmptyState title={t('noTrackAvailableFromDistributionChannel.message')} />
  }
  if (!list || !tokens) return <LoadingState />
  return (
    <div ref={turnSideways} className={styles.row}>
      <TrackCards open={open} describe={describe} />
    </div>
  )
}

const STEP = 30

/** If the cards are wider than the window, the mouse wheel scrolls them sideways instead of scrolling the page. */
function turnSideways(row: HTMLDivElement): () => void {
  const turn = (event: WheelEvent) => {
    if (event.deltaY === 0 || row.scrollWidth <= row.clientWidth) return
    event.preventDefault()
    row.scrollBy(Math.sign(event.deltaY) * STEP, 0)
  }
  // React's wheel listeners are passive and cannot prevent the page from scrolling.
  row.addEventListener('wheel', turn, { passive: false })
  return () => row.removeEventListener('wheel', turn)
}
