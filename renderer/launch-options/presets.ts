import { fetchLaunchArgumentList } from '../../shared/api/config/operations.ts'
import type { LaunchArgumentPreset } from '../../shared/api/config/records.ts'
import { right, rightOrNull } from '../../shared/core/result.ts'
import type { LaunchArgumentLabelPair } from '../../shared/installers/launch-argument.ts'
import { fetchState, retried, useAnswer } from '../foundation/backend/backend.ts'
import type { GameKey, OfGame } from '../foundation/backend/backend.ts'
import { launchArgumentProxy } from '../foundation/proxies/proxies.ts'

/** Named launch arguments for one platform of a game. */
export interface Preset extends LaunchArgumentLabelPair {
  /** Only shared presets have an id. The others are stored on this machine. */
  id?: string
}

const toPreset = ({ id, name, value, platform_id }: LaunchArgumentPreset): Preset => ({
  id,
  label: name,
  argument: value,
  platformId: platform_id,
})

/** Shared presets come first. If they can't be loaded, only those of this machine are listed. */
const usePresetList = fetchState(
  async (game: OfGame) => {
    const ofMachine = await launchArgumentProxy.getLaunchArgumentListByGameId(game.gameId)
    const shared = rightOrNull(await retried(fetchLaunchArgumentList)(game))
    return right<Preset[]>([...(shared?.data ?? []).map(toPreset), ...ofMachine])
  },
  { keepsData: true },
)

export function usePresets(game: GameKey) {
  const { data, fetchData } = useAnswer(usePresetList(), game)
  return {
    presets: data ?? [],
    isLoading: data === null,
    readAgain: () => void fetchData(game, { anew: true }),
  }
}
