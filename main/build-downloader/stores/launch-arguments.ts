/** The launch arguments that the member keeps on this machine, game by game. */
import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import {
  GameToLaunchArgumentArrayCodec,
  LaunchArgumentsManagerChannels,
} from '../../../shared/installers/launch-argument.ts'
import type {
  LaunchArgumentLabelPair,
  NewLaunchArgument,
} from '../../../shared/installers/launch-argument.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature } from '../../frame/hub.ts'
import { DownloadManagerPathsHelper } from './paths.ts'

const DB_LAUNCH_ARGUMENT = 'dblaunchargument.json'

type ArgumentsByLabel = Map<string, LaunchArgumentLabelPair>

export interface LaunchArgumentManager {
  addNewLaunchArgument(entry: NewLaunchArgument): Result<null, LaunchArgumentLabelPair[]>
  getLaunchArgumentListByGameId(gameId: string): LaunchArgumentLabelPair[]
  removeLaunchArgument(entry: { gameId: string; label: string }): LaunchArgumentLabelPair[]
  /** A file that cannot be used leaves the store as it is. */
  loadFromStorage(): Promise<void>
  syncLaunchArgument(): Promise<void>
}

export function makeLaunchArgumentManager(file: string): LaunchArgumentManager {
  const games = new Map<string, ArgumentsByLabel>()

  const manager: LaunchArgumentManager = {
    getLaunchArgumentListByGameId: (gameId) => [...(games.get(gameId)?.values() ?? [])],
    addNewLaunchArgument({ gameId, argument, label, platformId }) {
      const entries: ArgumentsByLabel = games.get(gameId) ?? new Map()
      if (entries.has(label)) return left(null)
      games.set(gameId, entries.set(label, { argument, label, platformId }))
      void manager.syncLaunchArgument()
      return right(manager.getLaunchArgumentListByGameId(gameId))
    },
    removeLaunchArgument({ gameId, label }) {
      games.get(gameId)?.delete(label)
      void manager.syncLaunchArgument()
      return manager.getLaunchArgumentListByGameId(gameId)
    },
    async syncLaunchArgument() {
      const lists = [...games].map(([gameId, entries]) => [gameId, [...entries.values()]])
      await syncImpl(file, { map: Object.fromEntries(lists) })
    },
    async loadFromStorage() {
      const { value } = await loadImpl(file, GameToLaunchArgumentArrayCodec)
      for (const [gameId, entries] of Object.entries(value?.map ?? {})) {
        games.set(gameId, new Map(entries.map((entry) => [entry.label, entry])))
      }
    },
  }
  return manager
}

function makeLaunchArgumentMainIpc(bridge: MainBridge, manager: LaunchArgumentManager): void {
  bridge.bindEndpoints(LaunchArgumentsManagerChannels, {
    addNewLaunchArgument: manager.addNewLaunchArgument,
    getLaunchArgumentListByGameId: manager.getLaunchArgumentListByGameId,
    removeLaunchArgument: manager.removeLaunchArgument,
  })
}

export const launchArgumentsFeature: Feature = {
  name: 'launch arguments',
  channels: [LaunchArgumentsManagerChannels],
  async start(hub) {
    const paths = DownloadManagerPathsHelper.make(hub.use(dataDirPaths))
    const manager = makeLaunchArgumentManager(
      path.join(paths.getDownloadManagerDataDir(), DB_LAUNCH_ARGUMENT),
    )
    await manager.loadFromStorage()
    makeLaunchArgumentMainIpc(hub.bridge, manager)
  },
}
