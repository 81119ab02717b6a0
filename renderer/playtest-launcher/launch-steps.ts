import { PlaytestLaunchStateTagHelper } from './launch-state.ts'
import type { PlaytestState, StepState } from './launch-state.ts'

export type StepName = 'prescript' | 'game' | 'postscript'

interface LaunchStep {
  name: StepName
  label: string
  step: StepState
}

export const listSteps = ({ preScript, game, postScript }: PlaytestState): LaunchStep[] => [
  ...(preScript ? [{ name: 'prescript' as const, label: 'Pre script', step: preScript }] : []),
  { name: 'game', label: 'Game', step: game },
  ...(postScript ? [{ name: 'postscript' as const, label: 'Post script', step: postScript }] : []),
]

/** The step to show until the member chooses one. */
export function findCurrentStep({ preScript, game, postScript }: PlaytestState): StepName {
  const { isDone } = PlaytestLaunchStateTagHelper
  if (postScript && isDone(game.t)) return 'postscript'
  return !preScript || isDone(preScript.t) ? 'game' : 'prescript'
}
