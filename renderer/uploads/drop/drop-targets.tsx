import { useMemo } from 'react'
import type { ReactNode } from 'react'

import { DropTargets } from '../../installation/installation.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { useDrag } from './upload-wish.ts'

/** Lets the cards say that files are over them. What is dropped is heard by the page. */
export function DropTargetsProvider({ children }: { children: ReactNode }) {
  const [drag, setDrag] = useDrag()
  const isActive = drag.isOverPage || drag.card !== null
  const findTarget = useMemo(() => {
    return ({ track, destination }: CardInstallation) => {
      if (!isActive || !track) return undefined
      const card = { track, destination }
      return {
        isGlobalDragForUploadActive: true,
        onDragOver: () =>
          setDrag((current) => (current.card?.track === track ? current : { ...current, card })),
        onDragLeave: () =>
          setDrag((current) => (current.card?.track.id === track.id ? { ...current, card: null } : current)),
      }
    }
  }, [isActive, setDrag])
  return <DropTargets value={findTarget}>{children}</DropTargets>
}
