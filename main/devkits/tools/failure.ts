/**
 * Why something could not be done, in words. It never has a field `code`: there the page looks for the exit code of a
 * tool that did run.
 */
export interface Failure {
  message: string
}

export const describeFailure = (thrown: unknown): Failure => ({
  message: thrown instanceof Error ? thrown.message : String(thrown),
})
