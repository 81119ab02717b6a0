import { LaunchArgsOptions } from '../own-arguments.ts'
import type { LaunchArgsOption } from '../own-arguments.ts'

/** The member's own arguments, with those of the track before or after them. */
export interface LaunchParts {
  before: string
  own: string
  after: string
}

export function combineArguments(own: string, ofTrack: string, option: LaunchArgsOption): LaunchParts {
  switch (option) {
    case LaunchArgsOptions.replace:
      return { before: '', own, after: '' }
    case LaunchArgsOptions.runAfterTrackBuildsLA:
      return { before: `${ofTrack} `, own, after: '' }
    case LaunchArgsOptions.runBeforeTrackBuildsLA:
      return { before: '', own, after: ` ${ofTrack}` }
  }
}

export const joinLaunchParts = ({ before, own, after }: LaunchParts): string => before + own + after
