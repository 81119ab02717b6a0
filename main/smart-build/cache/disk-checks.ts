/** Checks whether a download fits on the disks: first into the tool's cache, then into the build's own folder. */
import { isRight } from '../../../shared/core/result.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import type { DiskSpaceRequest, SelectedBuild } from '../../../shared/installers/smart-build-channels.ts'
import type { PreDownloadInfoOutCombine } from '../../../shared/installers/tool-records.ts'
import { smartBuildLog } from '../log.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from '../manager/state.ts'
import type { Drives } from '../manager/drives.ts'
import type { ToolRuns } from '../manager/tool-runs.ts'
import { collectOutput, hideSecrets } from '../tool/tool.ts'
import type { BuildAccess, ToolJob } from '../tool/tool.ts'

/** Identifies the disk from the path alone. */
export function getDriveLetter(place: string): string {
  const colon = place.indexOf(':')
  if (colon !== -1) return place.slice(0, colon + 1).toLowerCase()
  return /^\/Volumes\/([^/]+)/.exec(place)?.[1] ?? '/'
}

interface Needs {
  cacheDir: string
  stagingPath: string
  /** Null if the disk cannot be read, which does not count as a lack of space. */
  cacheDisk: Pick<DiskUsage, 'free'> | null
  stageDisk: Pick<DiskUsage, 'free'> | null
  info: PreDownloadInfoOutCombine | null
  /** The size of the build, in case the tool does not report it. */
  buildSize: number
}

/** Returns the result for the build's folder, then the one for the cache. */
export function compareSpace({ info, ...needs }: Needs): CheckAvailableDiskSpace[] {
  const { cacheDisk, stageDisk, stagingPath, cacheDir } = needs
  const toDownload = info?.download_size ?? 0
  const toStage = info?.build_size ?? needs.buildSize
  const isSameDisk = getDriveLetter(stagingPath) === getDriveLetter(cacheDir)
  // If both are on the same disk, the download has already used some of its space.
  const leftToStage = (stageDisk?.free ?? 0) - (isSameDisk ? toDownload : 0)
  const freeForCache = cacheDisk?.free ?? 0
  return [
    {
      driveLetter: getDriveLetter(stagingPath),
      usage: 'stage',
      isInsufficient: stageDisk !== null && toStage > leftToStage,
      requiredSpace: toStage,
      availableSpace: Math.max(leftToStage, 0),
      isGetAvailableDiskError: stageDisk === null,
    },
    {
      driveLetter: getDriveLetter(cacheDir),
      usage: 'cache',
      isInsufficient: cacheDisk !== null && toDownload > freeForCache,
      requiredSpace: toDownload,
      availableSpace: freeForCache,
      isGetDownloadInfoError: info === null,
      isGetAvailableDiskError: cacheDisk === null,
    },
  ]
}

export type DiskChecks = ReturnType<typeof makeDiskChecks>

export function makeDiskChecks(
  state: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  { toolRuns, drives }: { toolRuns: ToolRuns; drives: Drives },
) {
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding
  const queries = new Set<ToolJob<PreDownloadInfoOutCombine>>()

  const getDiskUsage = (folder: string): Promise<Pick<DiskUsage, 'free'> | null> =>
    options.downloadInstallationDirectories.getDiskUsage(folder).catch(() => null)

  async function prepareQuery(build: SelectedBuild): Promise<BuildAccess | null> {
    const access = await toolRuns.getAccess({ buildId: build.selectedBuildId, gameId: build.selectedGameId })
    return access && (await drives.makeFolder(access.cacheDir)) ? access : null
  }

  async function askTool(access: BuildAccess): Promise<PreDownloadInfoOutCombine | null> {
    const output = collectOutput()
    let info: PreDownloadInfoOutCombine | null = null
    const query = tool.preDownloadInfo({ ...access, onStdout: output.add })
    queries.add(query)
    query.events.subscribe('message', (message) => {
      if (isRight(message)) info = message.right
    })
    const end = await query.endPromise
    queries.delete(query)
    if (!isRight(end) || !info) {
      const message = { end, output: hideSecrets(output.text(), [access.token]), info }
      smartBuildLog.debug('getPreDownloadInfo', message)
    }
    return info
  }

  /** Null while the cache is changing, because the tool's reply would soon be outdated. */
  async function getPreDownloadInfo(build: SelectedBuild): Promise<PreDownloadInfoOutCombine | null> {
    const isChanging = () => state.cache.isMoving || state.downloadSimpleMap.mapLock.size > 0
    const access = isChanging() ? null : await prepareQuery(build)
    if (access && !isChanging()) return askTool(access)
    const downloads = [...state.downloadSimpleMap.mapLock.keys()]
    const message = ['Skip', { hasSession: access !== null, cacheDir: state.cache.folder, downloads }]
    smartBuildLog.debug('getPreDownloadInfo', message)
    return null
  }

  async function checkDisks(
    { stagingPath, buildSize }: DiskSpaceRequest,
    asking: Promise<PreDownloadInfoOutCombine | null>,
  ): Promise<CheckAvailableDiskSpace[]> {
    const cacheDir = state.cache.folder
    await drives.makeFolder(cacheDir)
    const isSameDisk = getDriveLetter(stagingPath) === getDriveLetter(cacheDir)
    const cacheUsage = getDiskUsage(cacheDir)
    const [cacheDisk, stageDisk, info] = await Promise.all([
      cacheUsage,
      isSameDisk ? cacheUsage : getDiskUsage(stagingPath),
      asking,
    ])
    return compareSpace({ cacheDir, stagingPath, cacheDisk, stageDisk, info, buildSize })
  }

  return {
    getPreDownloadInfo,
    stopQueries(): void {
      for (const query of queries) toolRuns.stop(query)
    },
    checkIsAvailableDiskSpace: (request: DiskSpaceRequest) =>
      checkDisks(request, getPreDownloadInfo(request)),
    /** For the download that is running now. No other can change the cache, so the tool's reply is reliable. */
    checkBeforeDownload: (request: DiskSpaceRequest) =>
      checkDisks(
        request,
        prepareQuery(request).then((access) => access && askTool(access)),
      ),
  }
}
