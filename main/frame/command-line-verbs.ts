/** The command lines with which the hub does a single task and quits, without a window, a lock or a store. */
import { readFile } from 'node:fs/promises'

import { ensureAppDataWritable } from './data-folders/open-up.ts'
import { FileLogger, makeTimeString } from './logs/logs.ts'
import { handleSquirellEvents } from './updater/installer-events/installer-events.ts'
import type { CommandLineOptions, Verb, VerbContext } from './verb.ts'

/** Parses "--name=value", "--name value" and "--name". Other arguments are skipped. */
export function parseOptions(args: readonly string[]): CommandLineOptions {
  const options: CommandLineOptions = {}
  for (const [at, arg] of args.entries()) {
    const [, name, value] = /^--([^=]+)(?:=(.*))?$/s.exec(arg) ?? []
    if (name === undefined) continue
    const next = args[at + 1]
    options[name] = value ?? (next === undefined || next.startsWith('-') ? true : next)
  }
  return options
}

const COMMAND_PARAM_MAKE_DIRS_WRITABLE = 'make-dir-writeable'

/**
 * The option names a file that lists the folders, since folder names may contain characters that a command line
 * cannot.
 */
const makeDirsWriteable: Verb = async ({ machine: { clock, platform }, options, logFolder }) => {
  const listFile = options[COMMAND_PARAM_MAKE_DIRS_WRITABLE]
  if (!listFile) return false
  const logger = await FileLogger.make({
    dir: logFolder,
    fileName: `cli_${COMMAND_PARAM_MAKE_DIRS_WRITABLE}_${makeTimeString(clock.now())}`,
    clock,
  })
  const log = logger._tag === 'Right' ? logger.right.console.log : () => {}
  log('tempFile', listFile)
  try {
    if (typeof listFile === 'string') {
      const dirs = (await readFile(listFile, 'utf8')).split(',').map(decodeURIComponent)
      log('adding write privilege to ', dirs)
      await ensureAppDataWritable(dirs, platform, log)
    }
  } catch (thrown) {
    log('failed', thrown)
  }
  if (logger._tag === 'Right') await logger.right.close()
  return true
}

/** Tried in this order. Only the first one with something to do runs. */
const verbs: readonly Verb[] = [makeDirsWriteable, handleSquirellEvents]

/** A link can smuggle in further arguments, so nothing here runs if the command line contains one. */
const holdsLink = (args: readonly string[]): boolean =>
  args.some((arg) => /^[a-z][a-z\d+.-]*:\/\//i.test(arg))

export async function tryRunCLI(context: VerbContext): Promise<boolean> {
  if (holdsLink(context.shell.args)) return false
  for (const verb of verbs) if (await verb(context)) return true
  return false
}
