import { useMemo } from 'react'
import type { ReactNode } from 'react'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { DropTargets } from '../../installation/installation.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { useDrag } from './upload-wish.ts'

/** Lets each card report that files are dragged over it. The drop itself is handled by the page. */
export function DropTargetsProvider({ children }: { children: ReactNode }) {
  const [drag, setDrag] = useDrag()
  const isActive = drag.isOverPage || drag.track !== null
  const findTarget = useMemo(() => {
    const ofCard = (track: Track | null) => ({
      isGlobalDragForUploadActive: true,
      onDragOver: () => setDrag((current) => (current.track === track ? current : { ...current, track })),
      onDragLeave: () =>
        setDrag((current) => (current.track?.id === track?.id ? { ...current, track: null } : current)),
    })
    return (installation: CardInstallation | null) => {
      if (!isActive) return undefined
      if (!installation) return ofCard(null)
      return installation.track ? ofCard(installation.track) : undefined
    }
  }, [isActive, setDrag])
  return <DropTargets value={findTarget}>{children}</DropTargets>
}
