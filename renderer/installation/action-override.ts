/**
 * Lets a page start the builds of its cards in its own way. The page of a playtest runs the track's scripts around the
 * game.
 */
import type { ReactNode } from 'react'

import { isLeft, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { ActionApis } from './engine.ts'

export type ExecuteFn = ActionApis['doExecute']

/** What the card would call to start the game. */
export interface ExecuteCall {
  executeFn: ExecuteFn
  executeParams: Parameters<ExecuteFn>
}

/** Pass the same object on every render, as with all props of a card. Otherwise the card renders again. */
export interface InstallationViewActionOverride {
  /** A Left is the reason why the game cannot be played. The card shows it in place of its button. */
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
