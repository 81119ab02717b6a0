/** The progress of a playtest launch, and the output of its steps. */
import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import type { OutputRow } from './output-rows.ts'

/** "crashed" is only for games, and means that the game could not be started. */
export const PlaytestLaunchStateTag = Enum('notStarted', 'executing', 'finished', 'aborted', 'crashed')
export type PlaytestLaunchStateTag = NameOf<typeof PlaytestLaunchStateTag>

const DONE: readonly PlaytestLaunchStateTag[] = ['finished', 'aborted', 'crashed']

export const PlaytestLaunchStateTagHelper = { isDone: (tag: PlaytestLaunchStateTag) => DONE.includes(tag) }

export interface StepState {
  t: PlaytestLaunchStateTag
  /** The output of the step. New rows are added to this same list. */
  log: readonly OutputRow[]
  /**
   * Set once the step is done. Null if its program was killed, or if none has run. Missing for a game that could not
   * be started.
   */
  exitCode?: number | null
}

/** A script is null if the track has none. */
export interface PlaytestState {
  preScript: StepState | null
  game: StepState
  postScript: StepState | null
}

export const isLaunchDone = ({ preScript, game, postScript }: PlaytestState): boolean =>
  [preScript, game, postScript].every((step) => !step || PlaytestLaunchStateTagHelper.isDone(step.t))
