/** What a start that only does one piece of work is given, and how it answers. */
import type { AppVars } from '../../shared/frame/app-vars.ts'
import type { Shell } from '../shell/shell.ts'
import type { Machine } from './hub.ts'

/** An option without a value is true. */
export type CommandLineOptions = Record<string, string | true>

export interface VerbContext {
  shell: Shell
  machine: Machine
  appVars: AppVars
  options: CommandLineOptions
  logFolder: string
}

/** Answers true once it has done its work, so that the hub must quit instead of starting. */
export type Verb = (context: VerbContext) => Promise<boolean>
