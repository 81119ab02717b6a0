/**
 * Thrown by `exit` and `relaunch` where the process keeps running, as in a test, so that no code after them runs.
 * Catching it does not stop the exit: the shell has already ended.
 */
export class ShellExit extends Error {
  override readonly name = 'ShellExit'
  readonly status: number

  constructor(status: number) {
    super(`The hub has ended with status ${status}`)
    this.status = status
  }
}
