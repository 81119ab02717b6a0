import { atom, useAtomValue } from 'jotai'
import { unwrap } from 'jotai/utils'

import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'

/** Whether a vendor's tools are installed on this machine. `missing` names the missing part, if known. */
export type Tools<Missing> =
  | { phase: 'asking' }
  | { phase: 'missing'; missing: Missing | null }
  | { phase: 'ready' }

/**
 * Returns a hook that tells whether a platform's tools are installed. The hub looks for them only when it starts, so
 * the page asks only once:
 *
 *   export const usePS5Tools = lookedFor(() => PS5Proxy.sdk.checkProspero())
 *
 * If the request fails, the tools count as missing.
 */
export function lookedFor<Missing>(
  check: () => Promise<Result<Missing | null, unknown>>,
): () => Tools<Missing> {
  const answerAtom = atom(async (): Promise<Tools<Missing>> => {
    try {
      const found = await check()
      return isLeft(found) ? { phase: 'missing', missing: found.left } : { phase: 'ready' }
    } catch {
      return { phase: 'missing', missing: null }
    }
  })
  const toolsAtom = unwrap(answerAtom, (): Tools<Missing> => ({ phase: 'asking' }))
  return () => useAtomValue(toolsAtom)
}
