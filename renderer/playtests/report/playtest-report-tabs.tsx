import type { ReactNode } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import { Tabs } from '../../widgets/screen/screen.ts'
import { PlaytestReportSummary } from './playtest-report-summary.tsx'
import styles from './report.module.css'
import type { PlaytestReports } from './use-playtest-reports.ts'

interface PlaytestReportTabsProps {
  channel: ChannelDetail
  reports: PlaytestReports
  isCompletedPlaytest: boolean
  joinedPlayersTab: ReactNode
  feedbackTab: ReactNode
}

const clickData = {
  joinedPlayers: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_PLAYTESTERS_TAB,
  feedbacks: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_FEEDBACK_TAB,
  error: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_ERRORS_TAB,
}
const clickDataOfArchived = {
  joinedPlayers: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_ARCHIVED_PLAYTESTERS_TAB,
  feedbacks: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_ARCHIVED_FEEDBACK_TAB,
  error: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_ARCHIVED_ERRORS_TAB,
}

/** The tabs with the players, their feedback and the errors. The last two open once the playtest is completed. */
export function PlaytestReportTabs(props: PlaytestReportTabsProps) {
  const { channel, reports, isCompletedPlaytest, joinedPlayersTab, feedbackTab } = props
  const clicks = channel.archived ? clickDataOfArchived : clickData
  const untilTheEnd = (tooltip: string) => (isCompletedPlaytest ? {} : { isDisabled: true, tooltip })
  return (
    <Tabs
      activeColor="blue"
      className={styles.tabs}
      tabs={[
        {
          id: 'joinedPlayers',
          title: t('AppComponent.playtest.playtestReport.playtesters'),
          gaClickData: clicks.joinedPlayers,
          content: joinedPlayersTab,
        },
        {
          id: 'feedbacks',
          title: t('AppComponent.playtest.playtestReport.feedback'),
          gaClickData: clicks.feedbacks,
          content: feedbackTab,
          ...untilTheEnd(t('AppComponent.playtest.playtestReport.feedbacksTooltip')),
        },
        {
          id: 'error',
          title: t('AppComponent.playtest.playtestReport.errors'),
          gaClickData: clicks.error,
          content: <PlaytestReportSummary channel={channel} reports={reports} />,
          ...untilTheEnd(t('AppComponent.playtest.playtestReport.errorTooltip')),
        },
      ]}
    />
  )
}
