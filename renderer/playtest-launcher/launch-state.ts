/** How far a playtest launch is, and what its steps have written. */
import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import type { OutputRow } from './output-rows.ts'

/** Only a game crashes: that is one that could not be started. */
export const PlaytestLaunchStateTag = Enum('notStarted', 'executing', 'finished', 'aborted', 'crashed')
export type PlaytestLaunchStateTag = NameOf<typeof PlaytestLaunchStateTag>

const DONE: readonly PlaytestLaunchStateTag[] = ['finished', 'aborted', 'crashed']

export const PlaytestLaunchStateTagHelper = { isDone: (tag: PlaytestLaunchStateTag) => DONE.includes(tag) }

export interface StepState {
  t: PlaytestLaunchStateTag
  /** What the step has written. It grows in place. */
  log: readonly OutputRow[]
  /** Once the step is done: null when its program was ended, or none has run. A game that could not be started has none. */
  exitCode?: number | null
}

/** Null for a script that the track does not have. */
export interface PlaytestState {
  preScript: StepState | null
  game: StepState
  postScript: StepState | null
}

export const isLaunchDone = ({ preScript, game, postScript }: PlaytestState): boolean =>
  [preScript, game, postScript].every((step) => !step || PlaytestLaunchStateTagHelper.isDone(step.t))
