import { generatePath } from 'react-router'

import type { CrashEvent, Event } from '../../../../shared/api/crash-events/records.ts'
import type { PlaySession } from '../../../../shared/api/play-sessions/records.ts'
import { sliceUUID } from '../../../../shared/text/strings.ts'
import { COMMON_FORMAT_DAY_TIMESTAMP, formatDate } from '../../../foundation/dates/dates.ts'
import { cutLongText } from '../../../foundation/helpers/helpers.ts'
import { getEngineIcon, PlatformSymbol, usePlatformHelper } from '../../../foundation/platforms/platforms.ts'
import { DEFAULT_UUID, UNKNOWN_BUILD_ID } from '../../../foundation/vocabulary/constants.ts'
import { consolePath } from '../../../foundation/vocabulary/web-console-routes.ts'
import type { EventNames } from '../../../page-shell/data/replies/events.ts'
import { t } from '../../../texts/texts.ts'
import { Badge, BadgeStyles, Property, PropertyList } from '../../../widgets/screen/screen.ts'
import type { Source } from '../tab-state.tsx'
import { AdditionalInfo } from './additional-info.tsx'
import { Comment } from './comment.tsx'
import { Fact } from './fact.tsx'
import { PlatformPlayer } from './platform-player.tsx'

interface GeneralTabProps {
  asked: EventNames
  event: Event
  crash: CrashEvent
  /** Empty if the game has not reported a session. */
  sessionId: string
  session: Source<PlaySession>
  onComment(comment: string): void
}

export function GeneralTab({ asked, event, crash, sessionId, session, onComment }: GeneralTabProps) {
  const { gameId, gameVersionId } = asked
  const { user_id: userId } = crash
  const { getPlatformName } = usePlatformHelper()
  const buildId = crash.build_id === DEFAULT_UUID ? '' : crash.build_id
  const version = { gameId, versionId: gameVersionId }
  return (
    <PropertyList look="ruled">
      <Fact name={t('generalTab.label.eventId')}>{crash.event_id}</Fact>
      <Fact name={t('generalTab.label.crashGUID')}>{crash.crash_guid}</Fact>
      <Fact
        name={t('generalTab.label.sessionId')}
        consolePage={
          !crash.is_live &&
          generatePath(consolePath.session, { ...version, buildId: buildId || UNKNOWN_BUILD_ID, sessionId })
        }
      >
        {sessionId}
      </Fact>
      <Fact
        name={t('generalTab.label.version')}
        consolePage={generatePath(consolePath.crashesOfVersion, version)}
      >
        {crash.game_version_name}
      </Fact>
      <Fact
        name={t('generalTab.label.buildName')}
        consolePage={buildId !== '' && generatePath(consolePath.crashesOfBuild, { ...version, buildId })}
      >
        {crash.build_name || sliceUUID(buildId, 1)}
      </Fact>
      <Property name={t('generalTab.label.buildStatus')}>
        {crash.is_live ? (
          <Badge className={BadgeStyles.green}>{t('generalTab.label.buildStatus.released')}</Badge>
        ) : (
          <Badge>{t('generalTab.label.buildStatus.unreleased')}</Badge>
        )}
      </Property>
      <Fact name={t('generalTab.label.appVersion')}>{crash.game_version}</Fact>
      <Fact name={t('generalTab.label.dateOccurrence')}>
        {formatDate(crash.time_occurrence, COMMON_FORMAT_DAY_TIMESTAMP)}
      </Fact>
      <Fact
        name={t('generalTab.label.userId')}
        consolePage={userId !== '' && generatePath(consolePath.crashesOfUser, { gameId, userId })}
      >
        {`${crash.computer_name} (${crash.user_name})`}
      </Fact>
      <PlatformPlayer asked={asked} session={sessionId ? session : null} />
      <Property name={t('generalTab.label.gameEngine')}>
        {getEngineIcon(crash.engine_name, crash.engine_version)}
        {cutLongText(`${crash.engine_name} ${crash.engine_version}`)}
      </Property>
      <Property name={t('generalTab.label.platform')}>
        <PlatformSymbol platform={crash.platform_name} size={16} />
        {cutLongText(`${getPlatformName(crash.platform_name)} ${crash.platform_architecture}`)}
      </Property>
      <Property name={t('generalTab.label.crashSource')}>
        {event.editor_build ? 'Editor' : 'Packaged'}
      </Property>
      <Fact name={t('generalTab.label.crashType')}>{crash.crash_type}</Fact>
      <AdditionalInfo info={crash.additional_info} />
      <Property name={t('generalTab.label.comment')}>
        <Comment asked={asked} saved={crash.comment} onSaved={onComment} />
      </Property>
    </PropertyList>
  )
}
