/** Named launch arguments that all members of a game share. */
import {
  createLaunchArgumentPreset,
  deleteLaunchArgumentPreset,
  fetchLaunchArgumentList,
  updateLaunchArgumentPreset,
} from '../../../shared/api/config/operations.ts'
import type { PresetChanges } from '../../../shared/api/config/operations.ts'
import type { LaunchArgumentPreset } from '../../../shared/api/config/records.ts'
import { isLeft, left, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import {
  deleteIfStill,
  editNow,
  everyPage,
  makeNamed,
  mutation,
  once,
} from '../../foundation/backend/backend.ts'
import type { OfGame, Repairable } from '../../foundation/backend/backend.ts'

interface OnePreset extends OfGame {
  presetId: string
}

/** The backend has no request for a single preset, so this searches the whole list. */
async function readPreset({
  presetId,
  ...game
}: OnePreset): Promise<Result<ExtendedFetchErrors, LaunchArgumentPreset>> {
  const presets = await everyPage(once(fetchLaunchArgumentList))(game)
  if (isLeft(presets)) return presets
  const preset = presets.right.find(({ id }) => id === presetId)
  return preset ? right(preset) : left(FetchErrorWithResponse.make({ code: StatusCodes.NOT_FOUND, url: '' }))
}

export const useCreateLaunchArgumentPreset = mutation(
  makeNamed(once(createLaunchArgumentPreset), async ({ apiAsyncParam, namespace, gameId, body }) =>
    mapRight(
      await everyPage(once(fetchLaunchArgumentList))({ apiAsyncParam, namespace, gameId }),
      (presets) =>
        presets.find(
          ({ name, value, platform_id }) =>
            name === body.name && value === body.value && platform_id === body.platform_id,
        ),
    ),
  ),
)

interface PresetEdit extends OnePreset, Repairable {
  begun: Partial<PresetChanges>
  wanted: PresetChanges
}

type SeenPreset = OnePreset & Pick<LaunchArgumentPreset, 'name' | 'value'>

export const useUpdateLaunchArgument = mutation(({ begun, wanted, onRepaired, ...one }: PresetEdit) =>
  editNow<LaunchArgumentPreset, Partial<PresetChanges>, unknown>({
    read: () => readPreset(one),
    begun,
    wanted,
    kept: { ...one, record: `preset ${one.presetId}`, onRepaired },
    write: ({ name, value, platform_id }) =>
      once(updateLaunchArgumentPreset)({ ...one, body: { name, value, platform_id } }),
  }),
)
export const useDeleteLaunchArgumentPreset = mutation(({ name, value, ...one }: SeenPreset) =>
  deleteIfStill({
    read: () => readPreset(one),
    isStill: (now) => now.name === name && now.value === value,
    act: () => once(deleteLaunchArgumentPreset)(one),
  }),
)
