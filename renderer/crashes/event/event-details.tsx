import type { ReactNode } from 'react'

import type { CrashEvent, Event } from '../../../shared/api/crash-events/records.ts'
import { DEFAULT_UUID } from '../../foundation/vocabulary/constants.ts'
import { useCrashSession, useDxDiagDump } from '../../page-shell/data/replies/events.ts'
import type { EventNames } from '../../page-shell/data/replies/events.ts'
import { useIsFileStored } from '../../page-shell/data/replies/files.ts'
import { t } from '../../texts/texts.ts'
import { CallStackTab } from './callstack/callstack-tab.tsx'
import { DownloadDropdownMenu } from './download-menu.tsx'
import { EventTabs } from './event-tabs.tsx'
import type { EventTabId } from './event-tabs.tsx'
import { FlightRecorderTab } from './flight-recorder-tab.tsx'
import { GeneralTab } from './general/general-tab.tsx'
import { describeHardware } from './hardware.tsx'
import { LogTab } from './log-tab.tsx'
import { LongText } from './long-text.tsx'
import { ModulesTab } from './modules-tab.tsx'
import { useSentFile } from './sent-file.tsx'
import { useSource } from './tab-state.tsx'
import type { TabState } from './tab-state.tsx'
import { describeVideo } from './video.tsx'

interface EventDetailsProps {
  asked: EventNames
  event: Event
  crash: CrashEvent
  openId: EventTabId
  onOpen(id: EventTabId): void
  onComment(comment: string): void
}

const ready = (content: ReactNode): TabState => ({ phase: 'ready', content })

/** The id is a placeholder if the game crashed before it had reported its session. */
const sessionOf = ({ session_id: id }: CrashEvent) => (id === DEFAULT_UUID ? '' : id)

/** Loads everything at once. Each tab only waits for its own data. */
export function EventDetails({ asked, event, crash, openId, onOpen, onComment }: EventDetailsProps) {
  const { namespace, gameId, gameVersionId } = asked
  const sessionId = sessionOf(crash)
  const ofSession = sessionId ? { namespace, gameId, gameVersionId, sessionId } : null
  const session = useSource(useCrashSession(), ofSession)
  const report = useSource(useDxDiagDump(), crash.is_live ? null : asked)
  const log = useSentFile(crash.log_file_url, t('data.label.crashLog'), (text) => <LogTab log={text} />)
  const contextLabel = t('CrashContextTab.data.label')
  const context = useSentFile(crash.crash_xml_url, contextLabel, (text) => (
    <LongText label={contextLabel}>{text}</LongText>
  ))
  const video = useSource(useIsFileStored(), crash.is_live ? null : { fileUrl: crash.video_url })

  const states: Record<EventTabId, TabState> = {
    callStack: ready(<CallStackTab asked={asked} crash={crash} />),
    general: ready(
      <GeneralTab
        asked={asked}
        event={event}
        crash={crash}
        sessionId={sessionId}
        session={session}
        onComment={onComment}
      />,
    ),
    crashVideo: describeVideo(crash, video),
    dxDiagOutput: describeHardware(crash, { report, session: ofSession && session }),
    log: log.tab,
    modules: ready(<ModulesTab modules={crash.modules} />),
    crashContext: context.tab,
    flightRecorder: ready(
      <FlightRecorderTab
        namespace={namespace}
        gameId={gameId}
        sessionId={sessionId}
        session={session.data}
        isOpen={openId === 'flightRecorder'}
      />,
    ),
  }
  return (
    <EventTabs openId={openId} onOpen={onOpen} states={states}>
      <DownloadDropdownMenu asked={asked} crash={crash} hasLog={log.isThere} hasContext={context.isThere} />
    </EventTabs>
  )
}
