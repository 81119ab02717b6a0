import clsx from 'clsx'
import { useState } from 'react'

import { right } from '../../shared/core/result.ts'
import { formatBytes } from '../../shared/text/sizes.ts'
import { cachedQuery } from '../foundation/backend/backend.ts'
import {
  downloadInstallationDirectoriesProxy,
  smartBuildManagerProxy,
} from '../foundation/proxies/proxies.ts'
import { DriveIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { DiskBar, ThreeDotsLoading } from '../widgets/screen/screen.ts'
import { describeDisks } from './disk-figures.ts'
import type { DiskFigures } from './disk-figures.ts'
import type { MyBuild } from './my-build.ts'
import styles from './my-builds.module.css'

const otherwise =
  <Value,>(value: Value) =>
  () =>
    value

/** Reading the disks is slow, so they are only read again when a build was installed or removed. */
const useDiskSpace = cachedQuery('myBuildsDiskSpace', async (_builds: { buildIds: string }) => {
  const [disks, folder, bytes] = await Promise.all([
    downloadInstallationDirectoriesProxy.getAllDiskUsage(),
    smartBuildManagerProxy.getLocalCacheDirectory().catch(otherwise(null)),
    smartBuildManagerProxy.getSizeLocalCacheDirectory().catch(otherwise(0)),
  ])
  return right({ disks, cache: folder ? { folder, bytes } : null })
})

/** Null if the disks can't be read, undefined while they are loading. */
export function useDisks(
  buildIds: readonly string[] | null,
  builds: readonly MyBuild[] | null,
): readonly DiskFigures[] | null | undefined {
  const { data, isError } = useDiskSpace({ buildIds: (buildIds ?? []).join(','), enabled: buildIds !== null })
  if (!data) return isError ? null : undefined
  const placed = (builds ?? []).map(({ installed, sizeBytes = 0 }) => ({
    folder: installed.folder,
    bytes: sizeBytes,
  }))
  return describeDisks(data.disks, placed, data.cache)
}

export function MyBuildsDiskUsageSection({ disks = [] }: { disks: readonly DiskFigures[] | undefined }) {
  const [chosen, setChosen] = useState('')
  const shown = disks.find(({ name }) => name === chosen) ?? disks[0]
  if (!shown) {
    return (
      <div className={styles.disks}>
        <ThreeDotsLoading />
      </div>
    )
  }
  return (
    <div className={styles.disks}>
      <div role="tablist" className={styles.diskTabs}>
        {disks.map((disk) => (
          <button
            key={disk.name}
            type="button"
            role="tab"
            aria-selected={disk === shown}
            className={clsx(styles.disk, disk === shown && styles.chosen)}
            onClick={() => setChosen(disk.name)}
          >
            <DriveIcon size={20} color="currentColor" strokeOpacity={1} />
            <span>
              <b>{disk.name}</b>
              {formatBytes(disk.usedBytes)} / {formatBytes(disk.totalBytes)}
            </span>
          </button>
        ))}
      </div>
      <StorageBar {...shown} />
    </div>
  )
}

function StorageBar({ buildBytes, cacheBytes, otherBytes, freeBytes }: DiskFigures) {
  const part = (name: string, bytes: number) => ({ name, bytes, text: formatBytes(bytes) })
  const cache =
    cacheBytes === null ? [] : [part(t('AppComponent.myBuildsPage.diskSecion.localCache'), cacheBytes)]
  return (
    <DiskBar
      parts={[
        part(t('AppComponent.myBuildsPage.diskSecion.builds'), buildBytes),
        ...cache,
        part(t('AppComponent.myBuildsPage.diskSecion.other'), otherBytes),
      ]}
      free={part(t('AppComponent.myBuildsPage.diskSecion.freeSpace'), freeBytes)}
    />
  )
}
