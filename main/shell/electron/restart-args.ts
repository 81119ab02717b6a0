/** Arguments that hid the window or opened a link at this start only. */
const isForOneStart = (arg: string): boolean => /^--(silent$|squirrel-)|^[a-z][a-z\d+.-]*:\/\//i.test(arg)

/** With what a hub starts again that the member restarts. Electron would pass on everything. */
export const restartArgs = (argv: readonly string[]): string[] =>
  argv.slice(1).filter((arg) => !isForOneStart(arg))
