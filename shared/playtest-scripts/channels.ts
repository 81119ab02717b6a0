/** What the page has done around the game of a playtest: the lines of the studio's scripts, and their meeting place. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, nullable, number, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'

export const ScriptLineRequestCodec = record({
  /** By which the line can be ended. A launch runs one line at a time. */
  launchId: text,
  /** The program and its arguments, as they reach it. */
  words: list(text),
  /** In which the program runs. */
  folder: text,
})
export type ScriptLineRequest = TypeOf<typeof ScriptLineRequestCodec>

export const ScriptLineEndCodec = record({
  /** Both outputs, as they came. Of a program that could not be started, the reason. */
  out: text,
  /** Null when the program was ended, or never began. */
  exitCode: nullable(number),
})
export type ScriptLineEnd = TypeOf<typeof ScriptLineEndCodec>

export const PlaytestScriptChannels = channelTable('/module/playtestScripts', {
  /** Answers when the line has ended. */
  runLine: endpoint(ScriptLineRequestCodec, ScriptLineEndCodec),
  /** Ends the line that runs for this launch. */
  abortLine: endpoint(text),
  /** The game leaves its session in the folder of the launch. Failures are the system's words. */
  makeSessionFolder: endpoint(text, trusted<Result<string, null>>()),
  /** The name of the first entry in that folder, empty while there is none. */
  findSession: endpoint(text, trusted<Result<string, string>>()),
})
