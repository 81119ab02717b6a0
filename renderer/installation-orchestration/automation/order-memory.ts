/**
 * Remembers which of the studio's orders were carried out, so that none is repeated. Shared by all members of this
 * machine, as the builds are.
 */
import { decodeJson, dictionary, text } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'

export type Done = Readonly<Record<string, string>>

const DoneCodec = dictionary(text)

export function orderMemory(name: string) {
  const key = [name]
  const oneByOne = inTurn()

  /** Null if the stored text cannot be read. */
  async function load(): Promise<Done | null> {
    const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
    if (isLeft(stored) && stored.left.load.data === 'ENOENT') return {}
    const done = isLeft(stored) ? null : decodeJson(DoneCodec, stored.right)
    if (!done) fileLogger({ scope: `[RemoteUninstall] / ${name} / load`, type: 'error', message: stored })
    return done
  }

  return {
    load: () => oneByOne(load),
    /** Also replaces a file that cannot be read. Otherwise nothing could ever be stored again. */
    add: (entries: Done): Promise<void> =>
      oneByOne(async () => {
        const data = JSON.stringify({ ...(await load()), ...entries })
        await stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data })
      }),
  }
}
