import clsx from 'clsx'
import { memo, useId, useMemo } from 'react'
import type { KeyboardEvent } from 'react'

import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import { CorelibTooltip } from '../../widgets/screen/screen.ts'
import { formatDuration } from '../rules.ts'
import { findTicks, placeHitches } from './place-on-timeline.ts'
import type { PlacedHitch, RecordedSession } from './place-on-timeline.ts'
import styles from './timeline.module.css'

interface HitchTimelineProps {
  hitches: readonly HitchListItem[]
  session: RecordedSession
  selectedHitchId: string | null
  /** Must be a stable function, such as a state setter. Otherwise all markers re-render each time. */
  onSelectHitch(hitchId: string): void
}

/** A timeline with the hitches of a play session. Arrow keys select the next or previous one. */
export function HitchTimeline({ hitches, session, selectedHitchId, onSelectHitch }: HitchTimelineProps) {
  const { started_at, duration_seconds, has_crash } = session
  const tooltipId = useId()
  const placed = useMemo(
    () => placeHitches(hitches, { started_at, duration_seconds }),
    [hitches, started_at, duration_seconds],
  )

  function selectNeighbour(event: KeyboardEvent) {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
    if (!step || placed.length === 0) return
    event.preventDefault()
    const selected = placed.findIndex(({ hitch }) => hitch.id === selectedHitchId)
    const next = selected === -1 && step < 0 ? placed.length - 1 : selected + step
    onSelectHitch(placed.at(next % placed.length)!.hitch.id)
  }
  return (
    <div className={styles.timeline}>
      <div
        className={styles.strip}
        role="group"
        tabIndex={0}
        aria-label={t('hitchReporter.flightRecorder.timelineLabel')}
        onKeyDown={selectNeighbour}
        // Clicking a marker focuses the timeline, so that the arrow keys continue from there.
        onClick={({ currentTarget }) => currentTarget.focus()}
      >
        {has_crash && (
          <span className={styles.crash} role="img" aria-label="Crash event">
            <WarningOutlineIcon size={14} />
            Crash
          </span>
        )}
        {placed.map((place) => (
          <HitchMarker
            key={place.hitch.id}
            place={place}
            tooltipId={tooltipId}
            isActive={place.hitch.id === selectedHitchId}
            onSelect={onSelectHitch}
          />
        ))}
        {placed.length === 0 && (
          <p className={styles.none}>{t('hitchReporter.flightRecorder.noHitchesInSession')}</p>
        )}
      </div>
      <div className={styles.ticks}>
        {findTicks(session).map((time, at) => (
          <span key={at}>{time}</span>
        ))}
      </div>
      <p className={styles.summary}>
        {`Duration: ${formatDuration(duration_seconds)} · `}
        {t('hitchReporter.flightRecorder.summary', { count: hitches.length })}
      </p>
      <CorelibTooltip id={tooltipId} getContent={(description) => description} />
    </div>
  )
}

interface HitchMarkerProps {
  place: PlacedHitch
  tooltipId: string
  isActive: boolean
  onSelect(hitchId: string): void
}

/** Memoized, because a long session has thousands of markers and a selection changes only two. */
const HitchMarker = memo(function HitchMarker({ place, tooltipId, isActive, onSelect }: HitchMarkerProps) {
  const { percent, heightPx, description } = place
  const { id, bottleneck } = place.hitch
  return (
    <button
      type="button"
      // Not in the tab order, because the arrow keys select markers.
      tabIndex={-1}
      aria-label={description}
      aria-current={isActive}
      className={clsx(styles.marker, bottleneck && styles[bottleneck], isActive && styles.active)}
      style={{ left: `${percent}%`, height: heightPx }}
      data-for={tooltipId}
      data-tip={description}
      onClick={() => onSelect(id)}
    />
  )
})
