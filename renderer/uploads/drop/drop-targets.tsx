import { useMemo } from 'react'
import type { ReactNode } from 'react'

import { DropTargets } from '../../installation/installation.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { useDrag } from './upload-wish.ts'
import type { TrackCard } from './upload-wish.ts'

/** What is known of a build may come while files are over its card. */
const isSameCard = (one: TrackCard | null, other: TrackCard | null): boolean =>
  one?.track === other?.track && one?.destination === other?.destination

/** Lets the cards say that files are over them. What is dropped is heard by the page. */
export function DropTargetsProvider({ children }: { children: ReactNode }) {
  const [drag, setDrag] = useDrag()
  const isActive = drag.isOverPage || drag.card !== null
  const findTarget = useMemo(() => {
    const ofCard = (card: TrackCard | null) => ({
      isGlobalDragForUploadActive: true,
      onDragOver: () =>
        setDrag((current) => (isSameCard(current.card, card) ? current : { ...current, card })),
      onDragLeave: () =>
        setDrag((current) =>
          current.card?.track.id === card?.track.id ? { ...current, card: null } : current,
        ),
    })
    return (installation: CardInstallation | null) => {
      if (!isActive) return undefined
      if (!installation) return ofCard(null)
      const { track, destination } = installation
      return track ? ofCard({ track, destination }) : undefined
    }
  }, [isActive, setDrag])
  return <DropTargets value={findTarget}>{children}</DropTargets>
}
