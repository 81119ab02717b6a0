/** The e-mail addresses with which a channel will be shared. */
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { extractServiceErrorCode } from '../../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { validateEmail } from '../../foundation/validation/validation.ts'

export interface ShareEntry {
  key: string
  address: string
  /** True if the address belongs to nobody in this studio. */
  isExternalUser: boolean
  error: string | null
}

const MOST_ENTRIES = 10
const NO_SUCH_USER = 20008

function findError(address: string, entries: readonly ShareEntry[]): string | null {
  if (entries.length >= MOST_ENTRIES) return 'max'
  const isKnown = entries.some((entry) => entry.address.toLowerCase() === address.toLowerCase())
  return isKnown ? 'duplicated' : validateEmail(address)
}

export function makeEntry(typed: string, entries: readonly ShareEntry[]): ShareEntry {
  const address = typed.trim()
  // The address cannot be the key: the same one may be typed again while the search for the first still runs.
  const key = crypto.randomUUID()
  return { key, address, isExternalUser: false, error: findError(address, entries) }
}

/** Adds the result of the search for the address's account. */
export function judgeEntry(
  entry: ShareEntry,
  found: Result<ExtendedFetchErrors, { namespace: string }>,
  namespace: string,
): ShareEntry {
  if (!isLeft(found)) return { ...entry, isExternalUser: found.right.namespace !== namespace }
  return extractServiceErrorCode(found.left) === NO_SUCH_USER
    ? { ...entry, isExternalUser: true }
    : { ...entry, error: 'invalid' }
}
