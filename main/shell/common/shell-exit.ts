/**
 * Thrown by `exit` and `relaunch` where the process goes on living, as it does in a test. Code after them
 * never runs, and a caller that swallows the signal changes nothing: the shell has ended all the same.
 */
export class ShellExit extends Error {
  override readonly name = 'ShellExit'
  readonly status: number

  constructor(status: number) {
    super(`The hub has ended with status ${status}`)
    this.status = status
  }
}
