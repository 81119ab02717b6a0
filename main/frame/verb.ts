/** The context and the result of a start that only does a single task. */
import type { AppVars } from '../../shared/frame/app-vars.ts'
import type { Shell } from '../shell/shell.ts'
import type { Machine } from './hub.ts'

/** An option without a value is `true`. */
export type CommandLineOptions = Record<string, string | true>

export interface VerbContext {
  shell: Shell
  machine: Machine
  appVars: AppVars
  options: CommandLineOptions
  logFolder: string
}

/** Resolves to true if it has done its work. The hub then quits instead of starting. */
export type Verb = (context: VerbContext) => Promise<boolean>
