import { PlatformFlag } from '../../../shared/api/builds/flags.ts'
import { fetchPlatformList } from '../../../shared/api/builds/operations.ts'
import { fetchGameVersion, fetchGameVersions } from '../../../shared/api/versions/operations.ts'
import { gatherPages } from './gather.ts'
import { gameProperty, hubTool, numbersProperty, textProperty, timeWindow } from './tool.ts'

export const GetVersionsToolDescription = hubTool({
  name: 'get_versions',
  description: 'Get game versions in date range. Max 3-month timespan; Always inform user of time range.',
  properties: { ...gameProperty, ...timeWindow, platform_ids: numbersProperty('Platform IDs to filter') },
  required: ['game_id', 'start_time', 'end_time'],
  run({
    ask,
    namespace,
    input: { game_id: gameId, start_time: startTime, end_time: endTime, platform_ids },
  }) {
    const additionalParams = {
      // Members can't play a version without a build.
      platformFlag: PlatformFlag.hasBuild,
      startTime,
      endTime,
      ...(platform_ids && { platformIds: new Set(platform_ids) }),
    }
    return gatherPages((page) => ask(fetchGameVersions, { namespace, gameId, ...page, additionalParams }))
  },
})

export const GetVersionDetailToolDescription = hubTool({
  name: 'get_version_detail',
  description: 'Get detailed game version information',
  properties: { ...gameProperty, version_id: textProperty('Version ID') },
  required: ['game_id', 'version_id'],
  run: ({ ask, namespace, input }) =>
    ask(fetchGameVersion, { namespace, gameId: input.game_id, gameVersionId: input.version_id }),
})

export const GetPlatformsToolDescription = hubTool({
  name: 'get_platforms',
  description: 'Get platforms (windows, ps4, ps5, etc).',
  properties: {},
  run: ({ ask, namespace }) => ask(fetchPlatformList, { namespace, offset: 0, limit: 200 }),
})
