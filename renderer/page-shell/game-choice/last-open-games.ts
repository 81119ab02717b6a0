/**
 * Remembers which game, and which of its channels, each member last had open in each namespace. It is stored in the
 * page's local storage, which is fast, and again by the main process as a backup.
 */
import { generatePath } from 'react-router'

import { anything, decodeJson, list, optional, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery } from '../../foundation/backend/backend.ts'
import { keptHere, keptTextHere } from '../../foundation/hooks/hooks.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'

const LastOpenGameCodec = record(
  {
    gameId: text,
    namespace: text,
    latestSelectedChannel: optional(text),
    /** Missing in entries of older hubs, which apply to every member. */
    userId: optional(text),
  },
  'LastOpenGame',
)
export type LastOpenGame = TypeOf<typeof LastOpenGameCodec>

/** Entries aren't checked here, so that those of other hub versions are kept when the list is saved. */
const NamespaceSelectedGameCodec = list(anything)
type Entries = readonly unknown[]

const KEY = 'namespace-selected-game'
const key = [KEY]
const keptGames = keptHere(KEY, NamespaceSelectedGameCodec, [])

async function loadBackup(): Promise<Entries> {
  const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
  return (isLeft(stored) ? null : decodeJson(NamespaceSelectedGameCodec, stored.right)) ?? []
}

async function loadAll(): Promise<Entries> {
  const games = keptGames.get()
  if (games.length > 0) return games
  if (keptTextHere(KEY, null).get() !== null) {
    const scope = 'LastOpenNamespaceGameHelper / getNamespaceSelectedGame'
    fileLogger({ scope, type: 'error', message: { info: 'Nothing usable is stored' } })
  }
  return loadBackup()
}

interface Place {
  namespace: string
  userId: string
}

const isAt = ({ namespace, userId }: Place, entry: unknown): entry is LastOpenGame =>
  LastOpenGameCodec.is(entry) && entry.namespace === namespace && (entry.userId ?? userId) === userId

async function find(place: Place): Promise<LastOpenGame | null> {
  const games = await loadAll()
  return games.findLast((entry) => isAt(place, entry)) ?? null
}

async function save(entry: LastOpenGame & Place): Promise<void> {
  const games = await loadAll()
  const older = games.find((other) => isAt(entry, other))
  // The older entry's channel belongs to its game, so it is dropped with another game.
  const kept = older?.gameId === entry.gameId ? { ...older, ...entry } : entry
  const entries = [...games.filter((other) => !isAt(entry, other)), kept]
  keptGames.set(entries)
  void stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data: JSON.stringify(entries) })
}

/** Two saves at the same time would each write the list without the other's entry. */
const oneByOne = inTurn()

export const LastOpenNamespaceGameHelper = {
  /** Returns null when the member hasn't opened a game there. */
  getNamespaceSelectedGame: (place: Place) => oneByOne(() => find(place)),
  saveNamespaceSelectedGame: (entry: Place & { gameId: string }) => oneByOne(() => save(entry)),
  saveNamespaceLatestSelectedChannel: (entry: Place & { gameId: string; latestSelectedChannel: string }) =>
    oneByOne(() => save(entry)),
}

/** The game that the member last had open in the namespace, or null. */
export const useLastOpenGame = cachedQuery('lastOpenGame', async (place: Place) =>
  right(await LastOpenNamespaceGameHelper.getNamespaceSelectedGame(place)),
)

export const lastOpenGameRoute = `/:namespace${menus.chooseLastOpenNamespaceGame}`

/** The address of a page that waits for the switch to the namespace, then opens the game last open there. */
export const lastOpenGamePath = (namespace: string): string => generatePath(lastOpenGameRoute, { namespace })
