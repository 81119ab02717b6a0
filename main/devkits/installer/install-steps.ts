/** The steps of an install that differ between platforms. The runner does the rest. */
import type { Clock } from '../../../shared/core/clock.ts'
import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { InstallSuccess } from '../../../shared/devkits/installer.ts'
import type { Failure } from '../tools/failure.ts'

/** An install that is running. */
export interface Install<Command, Message = never> {
  readonly command: Command
  /** The package that `findPackage` has found. */
  readonly file: string
  /** Aborts when the install is cancelled, and when the hub quits. Everything that the install runs must end then. */
  readonly signal: AbortSignal
  readonly clock: Clock
  /** `tell` and `fail` publish to every page. */
  tell(body: Message | InstallSuccess): void
  fail(error: ErrorRecord): void
}

export interface InstallToolCall {
  tool: string
  args: readonly string[]
  cwd?: string
}

/** Reads the output of the install tool while it runs. A piece may end within a line, but never within a character. */
export interface OutputReader {
  onOutput?(piece: string): void
  onError?(piece: string): void
  /** Called after the last piece, before `judge`. */
  end?(): unknown
}

export interface ToolEnd {
  /** Null when the tool was killed. */
  code: number | null
  /** Only the end of what the tool wrote to stderr. */
  errorOutput: string
}

/** `Message` is what the platform publishes during an install, such as its progress. */
export interface InstallSteps<Command, Message = never> {
  /** Prefix of every failure in the log. Null if the platform logs its failures itself. */
  label: string | null
  /** Used for failures that have no error of their own. */
  installError: ErrorKind<string, unknown>
  /** The field of the error that gets the tool's stderr. */
  errorLogField?: string
  findPackage(command: Command): Promise<Result<ErrorRecord, string>>
  /** Prepares the devkit, for example by removing another version. If that fails, the install ends. */
  prepare?(install: Install<Command, Message>): Promise<Result<ErrorRecord, unknown>>
  callTool(install: Install<Command, Message>): InstallToolCall
  readOutput?(install: Install<Command, Message>): OutputReader
  /** Publishes the result, on platforms where exit code 0 is not enough. `end` is a Left if the tool did not start. */
  judge?(install: Install<Command, Message>, end: Result<Failure, ToolEnd>): void
}
