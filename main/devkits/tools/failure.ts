/**
 * Why something could not be done, in words. It never has a field `code`: there the page looks for the exit code of a
 * tool that did run.
 */
export interface Failure {
  message: string
  /** The system's number for why a tool did not start. */
  errno?: number | undefined
}

export const toFailure = (thrown: unknown): Failure => ({
  message: thrown instanceof Error ? thrown.message : String(thrown),
})
