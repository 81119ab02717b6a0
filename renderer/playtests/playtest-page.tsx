import { ChannelPlaytestState } from '../../shared/api/channels/records.ts'
import { ChannelFrame } from '../channels/channel-frame/channel-frame.tsx'
import type { OpenChannel } from '../channels/channel-frame/channel-frame.tsx'
import { FeedbackTab } from './people/feedback-tab.tsx'
import { JoinedPlayersTab } from './people/joined-players-tab.tsx'
import { PlaytestCourse } from './playtest-course.tsx'
import { PlaytestTracks } from './playtest-tracks.tsx'
import { PlaytestReportTabs } from './report/playtest-report-tabs.tsx'
import { usePlaytestReports } from './report/use-playtest-reports.ts'

export const PlaytestPage = () => <ChannelFrame>{(open) => <Playtest open={open} />}</ChannelFrame>

function Playtest({ open }: { open: OpenChannel }) {
  const { channel, tracks } = open
  const isOver = channel.playtest?.state === ChannelPlaytestState.completed
  const reports = usePlaytestReports(channel, isOver ? tracks.list : null)
  return (
    <>
      {channel.playtest && <PlaytestCourse open={open} playtest={channel.playtest} />}
      <PlaytestTracks open={open} reports={reports} />
      <PlaytestReportTabs
        channel={channel}
        reports={reports}
        isCompletedPlaytest={isOver}
        joinedPlayersTab={<JoinedPlayersTab channel={channel} />}
        feedbackTab={<FeedbackTab channel={channel} />}
      />
    </>
  )
}
