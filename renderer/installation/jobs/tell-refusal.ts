import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { describeRefusal } from '../../installation-orchestration/installation-orchestration.ts'
import type { CardTools } from './card-jobs.ts'

/** For what a press has not begun. Says nothing where nobody can tell why. */
export function tellRefusal(
  { notify }: Pick<CardTools, 'notify'>,
  what: string,
  begun: Result<unknown, unknown>,
): void {
  const reason = isLeft(begun) && describeRefusal(begun.left)
  if (reason) notify.warn(`${what}. ${reason}`)
}
