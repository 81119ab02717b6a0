import { Link } from 'react-router'

import { COMMON_FORMAT_TIMESTAMP_NO_SECOND_AM_PM, formatDate } from '../foundation/dates/dates.ts'
import { linkToChannel } from '../foundation/vocabulary/hub-routes.ts'
import { WebSocketEventNamesEnum } from '../page-shell/events/events.ts'
import { t } from '../texts/texts.ts'
import type { PlaytestActivity } from './entries.ts'
import styles from './notifications.module.css'

const { playtestWillStarted, playtestStarted, playtestCompleted } = WebSocketEventNamesEnum

function describeEvent({ event, startTime }: PlaytestActivity): string | null {
  switch (event) {
    case playtestWillStarted:
      // A playtest that is started by hand has no start time.
      if (!startTime) return 'will start soon.'
      return t('AppComponent.notificationPanel.playtest.playtestWillStarted', {
        startTime: formatDate(startTime, COMMON_FORMAT_TIMESTAMP_NO_SECOND_AM_PM),
      })
    case playtestStarted:
      return t('AppComponent.notificationPanel.playtest.playtestStarted')
    case playtestCompleted:
      return t('AppComponent.notificationPanel.playtest.playtestCompleted')
    default:
      return null
  }
}

/** Empty for events that this version of the hub doesn't know. */
export function PlaytestMessage({ activity, gameId }: { activity: PlaytestActivity; gameId: string }) {
  const event = describeEvent(activity)
  const channel = { id: activity.channelId, game_id: gameId, type: 'playtest', archived: false }
  return (
    event && (
      <>
        "
        <Link {...linkToChannel(channel)} className={styles.link}>
          {activity.channelName}
        </Link>
        " {event}
      </>
    )
  )
}
