/**
 * What the page needs from the main process for a playtest: running the lines of the studio's scripts, and the folder
 * in which the game records its session.
 */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, nullable, number, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'

export const ScriptLineRequestCodec = record({
  /** Identifies the line for `abortLine`. A launch runs one line at a time. */
  launchId: text,
  /** The program and its arguments. They are passed on unchanged. */
  words: list(text),
  /** The program's working directory. */
  folder: text,
})
export type ScriptLineRequest = TypeOf<typeof ScriptLineRequestCodec>

export const ScriptLineEndCodec = record({
  /**
   * The program's standard output and errors, in the order of their arrival. If the program could not be started, the
   * reason.
   */
  out: text,
  /** Null if the program was killed or never started. */
  exitCode: nullable(number),
})
export type ScriptLineEnd = TypeOf<typeof ScriptLineEndCodec>

export const PlaytestScriptChannels = channelTable('/module/playtestScripts', {
  /** Returns after the line has ended. */
  runLine: endpoint(ScriptLineRequestCodec, ScriptLineEndCodec),
  /** Kills the running line of this launch. */
  abortLine: endpoint(text),
  /** Creates the folder in which the game of this launch records its session. Errors are messages of the system. */
  makeSessionFolder: endpoint(text, trusted<Result<string, null>>()),
  /** The name of the first entry in that folder. Empty if there is none yet. */
  findSession: endpoint(text, trusted<Result<string, string>>()),
})
