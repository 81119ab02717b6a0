import { useState } from 'react'
import type { ReactNode } from 'react'

import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import { HitchInspector } from '../inspector/inspector.tsx'
import styles from './flight-recorder.module.css'
import type { RecordedSession } from './place-on-timeline.ts'
import { HitchTimeline } from './timeline.tsx'

export interface FlightRecorderProps {
  gameId: string
  session: RecordedSession
  hitches: readonly HitchListItem[]
  /** Whether the ids in the details of a hitch are links. */
  hasLinks?: boolean
  /** Shown while no hitch is selected. */
  children?: ReactNode
}

/** A timeline with the hitches of a play session, and the details of the selected one. */
export function FlightRecorder({ gameId, session, hitches, hasLinks, children }: FlightRecorderProps) {
  const [selectedId, setSelectedId] = useState<string | null>(null)
  const selected = hitches.find(({ id }) => id === selectedId)
  return (
    <>
      <HitchTimeline
        hitches={hitches}
        session={session}
        selectedHitchId={selectedId}
        onSelectHitch={setSelectedId}
      />
      {selected ? (
        <div className={styles.chosen}>
          <HitchInspector gameId={gameId} hitchListItem={selected} hasLinks={hasLinks} />
        </div>
      ) : (
        children
      )}
    </>
  )
}
