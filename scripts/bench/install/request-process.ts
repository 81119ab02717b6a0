/**
 * Writes the messages with which the page would request an install. This is a separate process, because the list of a
 * large build leaves much garbage behind, and collecting it would disturb the measurement.
 */
import { appendFileSync } from 'node:fs'
import path from 'node:path'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { makeClientEndpoint } from '../../../shared/bridge/client.ts'
import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { DownloadManagerChannels as Downloads } from '../../../shared/installers/download-manager-channels.ts'
import type { InstallRequest } from '../../../shared/installers/download-manager-channels.ts'
import type { StudioPlace } from './studio-process.ts'

export interface RequestTask {
  file: string
  place: StudioPlace
}

const { file, place } = JSON.parse(process.argv[2]!) as RequestTask
const { namespace, apiParam, build } = place
const manifest = await fetchBuildInfoManifest({ apiParam, namespace, ...build })
if (isLeft(manifest)) throw new Error(manifest.left.load.sign)
const request: InstallRequest = {
  controlId: 'bench',
  appDirectory: path.join(path.dirname(file), 'game'),
  manifest: manifest.right,
  runtimeDependencies: { namespace, buildId: build.infoId },
}
const invoke = async (name: string, value: unknown) =>
  appendFileSync(file, `${name}\n${JSON.stringify(value)}\n`)
await makeClientEndpoint({ invoke } as unknown as PageShell, Downloads.install)(request)
