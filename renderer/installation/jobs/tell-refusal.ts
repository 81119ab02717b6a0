import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { describeRefusal } from '../../installation-orchestration/installation-orchestration.ts'
import type { CardTools } from './card-jobs.ts'

/** Shows why a press has had no effect. Shows nothing if the reason is unknown. */
export function tellRefusal(
  { notify }: Pick<CardTools, 'notify'>,
  what: string,
  begun: Result<unknown, unknown>,
): void {
  const reason = isLeft(begun) && describeRefusal(begun.left)
  if (reason) notify.warn(`${what}. ${reason}`)
}
