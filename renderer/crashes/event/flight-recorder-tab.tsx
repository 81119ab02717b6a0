import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import type { PlaySession } from '../../../shared/api/play-sessions/records.ts'
import { FlightRecorder } from '../../hitches/hitches.tsx'
import { useHitchesOfSession } from '../../page-shell/data/replies/hitches.ts'
import { t } from '../../texts/texts.ts'
import { EmptyState, FailedState, LoadingState } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'

const SHORTEST_SECONDS = 60
/** A session goes on for a while after its last hitch. */
const SECONDS_AFTER = 30

/** Estimates start and length from the hitches if the session's record lacks them. */
export function timeSession(session: PlaySession | null, hitches: readonly HitchListItem[]) {
  const timeOf = ({ occurred_at }: HitchListItem) => Date.parse(occurred_at)
  const inTurn = hitches.toSorted((a, b) => timeOf(a) - timeOf(b))
  const startedAt = session?.session_started_at ?? inTurn[0]!.occurred_at
  const lastSeconds = Math.ceil((timeOf(inTurn.at(-1)!) - Date.parse(startedAt)) / 1000)
  const knownSeconds = session?.configurations?.total_seconds
  return {
    started_at: startedAt,
    duration_seconds: knownSeconds || Math.max(SHORTEST_SECONDS, lastSeconds + SECONDS_AFTER || 0),
  }
}

interface FlightRecorderTabProps {
  namespace: string
  gameId: string
  /** Empty if the game has not reported a session. */
  sessionId: string
  session: PlaySession | null
  /** Long sessions have many hitches, so they are loaded only when the tab opens. */
  isOpen: boolean
}

/** Shows the hitches of the session in which the game crashed. */
export function FlightRecorderTab({ session, isOpen, ...asked }: FlightRecorderTabProps) {
  const { data, error, refetch } = useHitchesOfSession({
    ...asked,
    enabled: isOpen && asked.sessionId !== '',
  })
  if (error && !data) return <FailedState error={error.error} onRefresh={() => void refetch()} />
  if (asked.sessionId === '' || data?.length === 0 || data === null) {
    return <EmptyState title={t('hitchReporter.flightRecorder.noHitches')} />
  }
  if (!data) return <LoadingState />
  return (
    <div className={styles.recorder}>
      <FlightRecorder
        gameId={asked.gameId}
        session={{ ...timeSession(session, data), has_crash: true }}
        hitches={data}
      >
        <p className={styles.hint}>{t('hitchReporter.flightRecorder.selectMarker')}</p>
      </FlightRecorder>
    </div>
  )
}
