import { decodeJson } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { secretsProxy, stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { AccountsCodec } from './accounts.ts'
import type { AccountChange, Accounts } from './accounts.ts'

/** A member has separate accounts in each studio. */
export interface Owner {
  userId: string
  namespace: string
}

const keyOf = ({ userId, namespace }: Owner) => ['TXCloudAccountStorageServiceV2', userId, namespace]

type Stored = Result<'unreadable', Accounts>

/**
 * Stores accounts encrypted, so that only the current user of the system can read them. If the system offers no
 * encryption, the accounts stay in memory until the page is closed.
 */
export function makeAccountStore() {
  const inMemory = new Map<string, Accounts>()
  const inOrder = inTurn()

  async function read(owner: Owner): Promise<Stored> {
    const key = keyOf(owner)
    const remembered = inMemory.get(key.join())
    if (remembered) return right(remembered)
    const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
    if (isLeft(stored)) return stored.left.load.data === 'ENOENT' ? right([]) : left('unreadable')
    const plain = await secretsProxy.unprotect(stored.right)
    return plain === null ? left('unreadable') : right(decodeJson(AccountsCodec, plain)?.accounts ?? [])
  }

  async function write(owner: Owner, accounts: Accounts): Promise<void> {
    const key = keyOf(owner)
    const data = await secretsProxy.protect(JSON.stringify({ accounts }))
    if (data === null) inMemory.set(key.join(), accounts)
    else await stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data })
  }

  return {
    read: (owner: Owner): Promise<Stored> => inOrder(() => read(owner)),
    /**
     * Returns the accounts as they are stored afterwards. Never overwrites accounts that can't be read at the moment.
     */
    change: (owner: Owner, next: AccountChange): Promise<Stored> =>
      inOrder(async () => {
        const before = await read(owner)
        if (isLeft(before)) return before
        await write(owner, next(before.right))
        return read(owner)
      }),
  }
}
