/**
 * The member's own launch arguments, stored on this machine for each track. For a build without a track they are
 * stored for its version.
 */
import { decodeJson, dictionary, nameOf, record, text } from '../../shared/core/codec.ts'
import type { Codec, TypeOf } from '../../shared/core/codec.ts'
import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import { inTurn } from '../../shared/core/in-turn.ts'
import { isLeft, right } from '../../shared/core/result.ts'
import { fileLogger } from '../foundation/logging/page-logger.ts'
import { stateManagerRendererProxy } from '../foundation/proxies/proxies.ts'

/** How to combine the member's arguments with those of the track or build. */
export const LaunchArgsOptions = Enum('replace', 'runAfterTrackBuildsLA', 'runBeforeTrackBuildsLA')
export type LaunchArgsOption = NameOf<typeof LaunchArgsOptions>

const OwnArgumentsCodec = record(
  { launchArguments: text, option: nameOf(LaunchArgsOptions) },
  'TrackLocalLaunchArgument',
)
export type OwnArguments = TypeOf<typeof OwnArgumentsCodec>

/** Every key press saves the text. Keeps the saves in order, so that the newest text wins. */
const inOrder = inTurn()

function makeStore<Entry>(name: string, codec: Codec<Entry>) {
  type Entries = Readonly<Record<string, Entry>>
  const key = [name]
  const EntriesCodec = dictionary(codec)

  /** Null for a missing or invalid store. Returns an error if the store can't be read at the moment. */
  async function read() {
    const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
    if (!isLeft(stored)) return right(decodeJson(EntriesCodec, stored.right))
    return stored.left.load.data === 'ENOENT' ? right(null) : stored
  }

  /** Writes nothing if `next` returns null, or if the store can't be read: that would lose all other entries. */
  const change = (next: (entries: Entries | null) => Entries | null): Promise<void> =>
    inOrder(async () => {
      const stored = await read()
      const entries = isLeft(stored) ? null : next(stored.right)
      if (!entries) return
      const data = JSON.stringify(entries)
      const saved = await stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data })
      if (isLeft(saved)) fileLogger({ scope: `[${name}]`, type: 'error', message: saved.left })
    })

  return {
    load: (): Promise<Entries | null> =>
      inOrder(async () => {
        const stored = await read()
        return isLeft(stored) ? null : stored.right
      }),
    set: (id: string, entry: Entry) => change((entries) => ({ ...entries, [id]: entry })),
    remove: (id: string) =>
      change((entries) => entries && Object.fromEntries(Object.entries(entries).filter(([at]) => at !== id))),
  }
}

const current = makeStore('track-local-launch-args-with-option', OwnArgumentsCodec)
/**
 * The store from before there were options. Its entries move to the current store, and the hub deletes it once it is
 * empty.
 */
const older = makeStore('track-local-launch-args', text)

export const loadTrackLocalLaunchArgumentV2 = current.load

export const saveTrackLocalLaunchArgument = ({
  trackIdOrVersionId,
  ...entry
}: OwnArguments & { trackIdOrVersionId: string }) => current.set(trackIdOrVersionId, entry)

/** Also accepts the id of a version. */
export const removeTrackLocalLaunchArgumentV2 = ({ trackId }: { trackId: string }) => current.remove(trackId)

const entryOf = <Entry>(entries: Readonly<Record<string, Entry>> | null, id: string): Entry | null =>
  entries && Object.hasOwn(entries, id) ? entries[id]! : null

/** Null if the member has stored none. Moves a track's entry from the older store to the current one. */
export async function findOwnArguments(place: {
  trackId?: string | undefined
  versionId: string
}): Promise<OwnArguments | null> {
  const { trackId, versionId } = place
  const kept = entryOf(await current.load(), trackId ?? versionId)
  if (kept || !trackId) return kept
  const launchArguments = entryOf(await older.load(), trackId)
  if (launchArguments === null) return null
  const moved = { launchArguments, option: LaunchArgsOptions.replace }
  await current.set(trackId, moved)
  await older.remove(trackId)
  return moved
}
