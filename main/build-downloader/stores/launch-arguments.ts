/** The launch arguments that the member has saved on this machine, by game. */
import path from 'node:path'

import type { Clock } from '../../../shared/core/clock.ts'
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
import { makeStoreFile } from '../../files/store-file.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature } from '../../frame/hub.ts'
import { DownloadManagerPathsHelper } from './paths.ts'

const DB_LAUNCH_ARGUMENT = 'dblaunchargument.json'

type ArgumentsByLabel = Map<string, LaunchArgumentLabelPair>

export interface LaunchArgumentManager {
  /** Resolves once the list is on disk, and so does a removal. */
  addNewLaunchArgument(entry: NewLaunchArgument): Promise<Result<null, LaunchArgumentLabelPair[]>>
  getLaunchArgumentListByGameId(gameId: string): LaunchArgumentLabelPair[]
  removeLaunchArgument(entry: { gameId: string; label: string }): Promise<LaunchArgumentLabelPair[]>
  /** Changes nothing if the file cannot be used. */
  loadFromStorage(): Promise<void>
  syncLaunchArgument(): Promise<void>
  /** Retries to save what could not be saved before, for example on a full disk. */
  settled(): Promise<void>
}

export function makeLaunchArgumentManager(file: string, clock?: Clock): LaunchArgumentManager {
  // Entries by game and then by label. This is the working copy: every change is made here first,
  // and then the whole of it is written to the file. A `Map` keeps the order of insertion, so the
  // lists have the order in which the labels were added.
  const games = new Map<string, ArgumentsByLabel>()
  const storage = makeStoreFile(GameToLaunchArgumentArrayCodec, { main: () => file }, clock)
  // Makes a new array each time, so a caller can reorder it without touching the stored order. The
  // entries in it are the stored objects themselves. An unknown game gives an empty list.
  const listOf = (gameId: string) => [...(games.get(gameId)?.values() ?? [])]

  async function syncLaunchArgument(): Promise<void> {
    // A game whose last label was removed is still in `games`, and is written with an empty list.
    const lists = [...games.keys()].map((gameId) => [gameId, listOf(gameId)])
    storage.save({ map: Object.fromEntries(lists) })
    await storage.settled()
  }

  return {
    syncLaunchArgument,
    settled: storage.settled,
    getLaunchArgumentListByGameId: listOf,
    async addNewLaunchArgument({ gameId, argument, label, platformId }) {
      const entries: ArgumentsByLabel = games.get(gameId) ?? new Map()
      // A label is unique within its game. A second entry with the same label is refused and
      // nothing is saved, so replacing an argument takes a removal first. Nothing is awaited
      // between this check and the `set` below, so two quick calls cannot both add the label.
      if (entries.has(label)) return left(null)
      games.set(gameId, entries.set(label, { argument, label, platformId }))
      await syncLaunchArgument()
      return right(listOf(gameId))
    },
    async removeLaunchArgument({ gameId, label }) {
      // An unknown game or label is no error: the file is saved all the same, and the current list
      // is returned.
      games.get(gameId)?.delete(label)
      await syncLaunchArgument()
      return listOf(gameId)
    },
    async loadFromStorage() {
      const value = await storage.load()
      for (const [gameId, entries] of Object.entries(value?.map ?? {})) {
        // Replaces the game's whole list in memory. If the file repeats a label, the later entry
        // wins but keeps the earlier place.
        games.set(gameId, new Map(entries.map((entry) => [entry.label, entry])))
      }
    },
  }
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
      hub.machine.clock,
    )
    // Must finish before the endpoints are bound. Otherwise a page could add an argument to an
    // empty map, and saving that would overwrite the stored lists of all other games.
    await manager.loadFromStorage()
    hub.onStop(manager.settled)
    makeLaunchArgumentMainIpc(hub.bridge, manager)
  },
}
