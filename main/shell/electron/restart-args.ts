/** What told one start to stay hidden, or to open a link, is not meant for the next. */
const isForOneStart = (arg: string): boolean => /^--(silent$|squirrel-)|^[a-z][a-z\d+.-]*:\/\//i.test(arg)

/** With what a hub starts again that the member restarts. Electron would pass on everything. */
export const restartArgs = (argv: readonly string[]): string[] =>
  argv.slice(1).filter((arg) => !isForOneStart(arg))
