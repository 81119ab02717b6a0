/** What a platform does in its own way when it puts a build on a devkit. The runner does the rest. */
import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { InstallSuccess } from '../../../shared/devkits/installer.ts'
import type { Failure } from '../tools/failure.ts'

/** One command on its way to a devkit. */
export interface Install<Command, Message = never> {
  readonly command: Command
  /** What `findPackage` has found. */
  readonly file: string
  /** Aborts when the install is cancelled, and when the hub quits: nothing that an install runs may outlive it. */
  readonly signal: AbortSignal
  /** Both go to every page. */
  tell(body: Message | InstallSuccess): void
  fail(error: ErrorRecord): void
}

export interface ToolCall {
  tool: string
  args: readonly string[]
  cwd?: string
}

/** Hears the install tool while it works. Pieces are cut anywhere but inside a character. */
export interface OutputReader {
  onOutput?(piece: string): void
  onError?(piece: string): void
  /** After the last piece, and before the install is judged. */
  end?(): unknown
}

export interface ToolEnd {
  /** Null when the tool was killed. */
  code: number | null
  /** The last part of what it wrote to its standard error. */
  errorOutput: string
}

/** `Message` is what the platform tells of an install beside its success. */
export interface InstallSteps<Command, Message = never> {
  /** Stands before every failure in the log. Null where the platform writes them there itself. */
  label: string | null
  /** The error of an install that failed for no reason of its own. */
  installError: ErrorKind<string, unknown>
  /** Under this name the tool's standard error goes along with its exit code. */
  errorLogField?: string
  findPackage(command: Command): Promise<Result<ErrorRecord, string>>
  /** What the devkit needs first, such as the removal of another version. Its failure ends the install. */
  prepare?(install: Install<Command, Message>): Promise<Result<ErrorRecord, unknown>>
  callTool(install: Install<Command, Message>): ToolCall
  readOutput?(install: Install<Command, Message>): OutputReader
  /** Tells how the install has ended, where the exit code does not say it. Left: the tool did not start. */
  judge?(install: Install<Command, Message>, end: Result<Failure, ToolEnd>): void
}
