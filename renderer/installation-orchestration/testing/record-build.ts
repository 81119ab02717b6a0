import {
  controlBindingProxy,
  controlReferenceProxy,
  smartBuildControlBindingProxy,
} from '../../foundation/proxies/proxies.ts'

interface RecordedBuild {
  gameId?: string
  gameVersionId?: string
  folder?: string
}

/** Adds the records of a complete smart build, without files. `id` is also the id of its control and its track. */
export async function recordBuild(
  id: string,
  { gameId = 'comet', gameVersionId = '1', folder = '/' }: RecordedBuild = {},
): Promise<void> {
  const build = { gameId, gameVersionId, buildId: id, target: 'linux::x64' } as const
  await Promise.all([
    smartBuildControlBindingProxy.add({
      ...build,
      id,
      track: null,
      buildName: id,
      pathStaging: folder,
      downloaded: true,
      staged: true,
      broken: false,
      paused: false,
      operationId: null,
      latestDownloadDate: 0,
      progress: null,
    }),
    controlBindingProxy.add({
      controlId: id,
      criteria: { ...build, installationDate: 0, base: { type: 'smartbuild' } },
    }),
    controlReferenceProxy.add({
      id,
      referenceUsage: { type: 'track', trackId: id },
      controlId: id,
      old: { controlId: null },
    }),
  ])
}
