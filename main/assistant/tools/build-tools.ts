import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { fetchBuild, fetchBuildListWithoutVersionId } from '../../../shared/api/builds/operations.ts'
import { fetchBasicBuildInfoManifestByAppIdAndVersion } from '../../../shared/api/build-info/operations.ts'
import { fetchSmartBuildManifestWithoutFiles } from '../../../shared/api/smart-builds/operations.ts'
import { NimbrelControlBindingCriteriaCodec } from '../../../shared/installers/control-binding.ts'
import type { NimbrelControlBindingCriteria } from '../../../shared/installers/control-binding.ts'
import { controlBindings } from '../../build-downloader/stores/stores.ts'
import { gatherPages, inBatches } from './gather.ts'
import { gameProperty, hubTool, textProperty, timeWindow } from './tool.ts'
import type { ToolCall } from './tool.ts'

type Asking = Pick<ToolCall, 'ask' | 'namespace'>
type Installer = NimbrelControlBindingCriteria['base']['type']

export const getBuildDetail = (
  { ask, namespace }: Asking,
  build: { gameId: string; buildId: string; versionId?: string },
) =>
  ask(fetchBuild, {
    namespace,
    gameId: build.gameId,
    gameBuildId: build.buildId,
    gameVersionId: build.versionId,
  })

/** In bytes, from the manifest of the build's installer. */
async function getBuildSize(
  { ask, namespace }: Asking,
  installer: Installer,
  { gameId, buildId }: { gameId: string; buildId: string },
): Promise<number> {
  if (installer === 'smartbuild') {
    return (await ask(fetchSmartBuildManifestWithoutFiles, { namespace, gameId, buildId })).size
  }
  const asked = { namespace, appId: gameId, version: buildId }
  return (await ask(fetchBasicBuildInfoManifestByAppIdAndVersion, asked)).appSize
}

export const GetBuildSizeAnalysisToolDescription = hubTool({
  name: 'get_build_size_analysis',
  description: 'Analyze build sizes/trends. Max 3-month timespan; Always inform user of time range.',
  properties: { ...gameProperty, ...timeWindow },
  required: ['game_id', 'start_time', 'end_time'],
  async run({ input: { game_id: gameId, start_time: startTime, end_time: endTime }, ...call }) {
    const { ask, namespace } = call
    const builds = await gatherPages((page) =>
      ask(fetchBuildListWithoutVersionId, {
        namespace,
        gameId,
        queryParams: { ...page, startTime, endTime },
      }),
    )
    return inBatches(builds, async (build) => ({
      buildId: build.id,
      buildName: build.build_name,
      versionName: build.game_version_name,
      platformName: build.platform_name,
      buildSize: await getBuildSize(call, isSmartBuild(build) ? 'smartbuild' : 'buildinfo', {
        gameId,
        buildId: build.id,
      }),
      createdAt: build.created_at,
      platform: {
        id: build.platform_id,
        name: build.platform_name,
        architecture: build.platform_architecture,
      },
    }))
  },
})

export const GetBuildDetailToolDescription = hubTool({
  name: 'get_build_detail',
  description: 'Get detailed build information.',
  properties: {
    game_id: textProperty('The game identifier'),
    build_id: textProperty('The build identifier'),
  },
  required: ['game_id', 'build_id'],
  run: ({ input, ...call }) => getBuildDetail(call, { gameId: input.game_id, buildId: input.build_id }),
})

/** Only the newest installs are searched, counted across all games. */
const MOST_INSTALLED = 20

export const GetDownloadedBuildToolDescription = hubTool({
  name: 'get_downloaded_builds',
  description: 'Get downloaded builds for a game.',
  properties: { game_id: textProperty('The game identifier') },
  required: ['game_id'],
  async run({ hub, input, ...call }) {
    const installed = hub
      .use(controlBindings)
      .getAll()
      .flatMap(({ controlId, criteria }) =>
        NimbrelControlBindingCriteriaCodec.is(criteria) ? [{ ...criteria, controlId }] : [],
      )
      .toSorted((a, b) => b.installationDate - a.installationDate)
      .slice(0, MOST_INSTALLED)
    const entries = []
    for (const control of installed) {
      const { controlId, installationDate, gameId, gameVersionId: versionId, buildId } = control
      if (gameId !== input.game_id) continue
      const [buildSize, build] = await Promise.all([
        getBuildSize(call, control.base.type, control),
        getBuildDetail(call, { gameId, buildId, versionId }),
      ])
      entries.push({
        controlId,
        installationDate,
        versionId: build.game_version_id,
        versionName: build.game_version_name ?? '',
        buildId: build.id,
        buildName: build.build_name,
        platformName: build.platform_name,
        buildSize,
      })
    }
    return entries
  },
})
