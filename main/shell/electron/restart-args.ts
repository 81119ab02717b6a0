/** Arguments that hid the window or opened a link, and were meant for that start only. */
const isForOneStart = (arg: string): boolean => /^--(silent$|squirrel-)|^[a-z][a-z\d+.-]*:\/\//i.test(arg)

/** The arguments for a restart by the member. By default Electron would repeat all of them. */
export const restartArgs = (argv: readonly string[]): string[] =>
  argv.slice(1).filter((arg) => !isForOneStart(arg))
