import { useEffect, useState } from 'react'

import type { BuildOrder } from '../../installation-orchestration/installation-orchestration.ts'
import { rightOrNull } from '../../../shared/core/result.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import { useInstallationEngine } from '../engine.ts'

interface Checked {
  folder: string
  drives: CheckAvailableDiskSpace[]
}

const NONE: CheckAvailableDiskSpace[] = []

/** Whether the build fits into the folder. A drive whose free space is unknown never blocks an install. */
export function useRoom(order: BuildOrder, folder: string) {
  const checkRoom = useInstallationEngine()?.actionApis.checkRoom
  const [checked, setChecked] = useState<Checked | null>(null)
  useEffect(() => {
    if (!checkRoom || !folder) return
    let isWanted = true
    const tell = (drives: CheckAvailableDiskSpace[]) => isWanted && setChecked({ folder, drives })
    checkRoom(order, folder).then(
      (found) => tell(rightOrNull(found) ?? NONE),
      () => tell(NONE),
    )
    return () => void (isWanted = false)
  }, [checkRoom, order, folder])
  const isCalculating = folder !== '' && checked?.folder !== folder
  const availableDisk = isCalculating ? NONE : (checked?.drives ?? NONE)
  return {
    isCalculating,
    availableDisk,
    isInsufficient: availableDisk.some((drive) => drive.isInsufficient),
    isUnsure: availableDisk.some((drive) => drive.isGetAvailableDiskError || drive.isGetDownloadInfoError),
  }
}
