/** Collects what a support bundle contains about an installed build and the machine, in addition to the logs. */
import os from 'node:os'
import path from 'node:path'

import type { Control } from '../../../shared/installers/control.ts'
import type { ZipAppDataRequest } from '../../../shared/installers/download-manager-channels.ts'
import type { AllDiskUsage } from '../../../shared/installers/installation-directories.ts'
import { listFolder } from '../../files/list-folder.ts'
import type { SupportBundles } from '../../frame/diagnostics/support-bundles.ts'

export interface BundleTools extends Pick<SupportBundles, 'zipFiles' | 'getTracert'> {
  logDir: string
  /** The server that builds are downloaded from. The bundle contains the network route to it. */
  contentDeliveryUrl: string
  getAllDiskUsage(): Promise<AllDiskUsage>
}

const TELLING_NAMES = ['.manifest', '.progress', '.datasource', '.exe']

async function listBuild(control: Control | null): Promise<{ filePaths: string[]; files: string }> {
  if (!control) return { filePaths: [], files: '' }
  const entries = await listFolder(control.appDirectory).catch(() => [])
  // A record that is being saved has a temporary name, which is gone when the bundle is packed.
  const isTelling = (name: string) =>
    !name.endsWith('.tmp') && TELLING_NAMES.some((part) => name.includes(part))
  return {
    filePaths: entries
      .filter((entry) => entry.isFile() && isTelling(entry.name))
      .map((entry) => path.join(control.appDirectory, entry.name)),
    files: entries.map((entry) => entry.name).join(', '),
  }
}

export async function zipAppData(
  control: Control | null,
  request: ZipAppDataRequest,
  tools: BundleTools,
): Promise<string> {
  const { outputName, withOsInfo, withTracert, withSmartBuildLog, logAgeInDays } = request
  const { filePaths, files } = await listBuild(control)
  const about = {
    additionalData: request.additionalData ?? '',
    files,
    osInfo: withOsInfo ? { release: os.release(), platform: os.platform(), arch: os.arch() } : {},
    // A bundle without the disk usage is better than none.
    hardwareInfo: withOsInfo ? await tools.getAllDiskUsage().catch(() => ({})) : {},
  }
  const tracert = (withTracert ?? true) ? await tools.getTracert(tools.contentDeliveryUrl) : undefined
  return tools.zipFiles({
    outputName,
    logDir: tools.logDir,
    filePaths,
    additionalData: JSON.stringify(about, null, 2),
    isZipAppData: true,
    isZipScopedLogs: true,
    withSmartBuildLog: withSmartBuildLog ?? false,
    ...(typeof logAgeInDays === 'number' && { logAgeInDays }),
    ...(tracert && { tracert }),
  })
}
