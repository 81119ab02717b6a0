/** A page may play the builds of its cards in a way of its own, as that of a playtest does with the track's scripts. */
import type { ReactNode } from 'react'

import { isLeft, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { ActionApis } from './engine.ts'

export type ExecuteFn = ActionApis['doExecute']

/** How the card would play its build. */
export interface ExecuteCall {
  executeFn: ExecuteFn
  executeParams: Parameters<ExecuteFn>
}

/** Keep it the same between renders, like everything that a card is given. */
export interface InstallationViewActionOverride {
  /** Or the reason why nothing can be played, which the card shows in place of its button. */
  execute?: Result<ReactNode, (call: ExecuteCall) => ReturnType<ExecuteFn>>
}

export function createBehaviorOverride(
  executeFn: ExecuteFn,
  override?: InstallationViewActionOverride,
): Result<ReactNode, ExecuteFn> {
  const execute = override?.execute
  if (!execute) return right(executeFn)
  if (isLeft(execute)) return execute
  return right((...executeParams) => execute.right({ executeFn, executeParams }))
}
