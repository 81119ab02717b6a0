/**
 * Which game, and which of its channels, was open last in each namespace. Kept in the page's local storage, which is
 * there at once, and a second time by the main process.
 */
import { generatePath } from 'react-router'

import { decodeJson, list, optional, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery } from '../../foundation/backend/backend.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'

const LastOpenGameCodec = record(
  {
    gameId: text,
    namespace: text,
    latestSelectedChannel: optional(text),
    /** Absent in entries of older hubs, which count for everybody. */
    userId: optional(text),
  },
  'LastOpenGame',
)
export type LastOpenGame = TypeOf<typeof LastOpenGameCodec>

export const NamespaceSelectedGameCodec = list(LastOpenGameCodec)

const KEY = 'namespace-selected-game'
const key = [KEY]

async function loadBackup(): Promise<LastOpenGame[]> {
  const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
  return (isLeft(stored) ? null : decodeJson(NamespaceSelectedGameCodec, stored.right)) ?? []
}

async function loadAll(): Promise<LastOpenGame[]> {
  const stored = localStorage.getItem(KEY)
  const games = decodeJson(NamespaceSelectedGameCodec, stored ?? '')
  if (games && games.length > 0) return games
  if (stored !== null) {
    const scope = 'LastOpenNamespaceGameHelper / getNamespaceSelectedGame'
    fileLogger({ scope, type: 'error', message: { info: 'Nothing usable is stored' } })
  }
  return loadBackup()
}

interface Place {
  namespace: string
  userId: string
}

const isAt = ({ namespace, userId }: Place, entry: LastOpenGame): boolean =>
  entry.namespace === namespace && (entry.userId ?? userId) === userId

async function save(entry: LastOpenGame & Place): Promise<void> {
  const games = await loadAll()
  const older = games.find((other) => isAt(entry, other))
  // Another game's channel is none of this one.
  const kept = older?.gameId === entry.gameId ? { ...older, ...entry } : entry
  const data = JSON.stringify([...games.filter((other) => !isAt(entry, other)), kept])
  localStorage.setItem(KEY, data)
  void stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data })
}

export const LastOpenNamespaceGameHelper = {
  /** Null when the member has opened none there. */
  getNamespaceSelectedGame: async (place: Place): Promise<LastOpenGame | null> =>
    (await loadAll()).findLast((entry) => isAt(place, entry)) ?? null,
  saveNamespaceSelectedGame: (entry: Place & { gameId: string }) => save(entry),
  saveNamespaceLatestSelectedChannel: (entry: Place & { gameId: string; latestSelectedChannel: string }) =>
    save(entry),
}

/** What the member had open last in the namespace, or null. */
export const useLastOpenGame = cachedQuery('lastOpenGame', async (place: Place) =>
  right(await LastOpenNamespaceGameHelper.getNamespaceSelectedGame(place)),
)

export const lastOpenGameRoute = `/:namespace${menus.chooseLastOpenNamespaceGame}`

/** Enters the namespace, and opens the game that the member had open there last. */
export const lastOpenGamePath = (namespace: string): string => generatePath(lastOpenGameRoute, { namespace })
