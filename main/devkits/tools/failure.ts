/**
 * The reason why something failed, as text. It never has a field `code`, in which the page expects the exit code of a
 * tool that did run.
 */
export interface Failure {
  message: string
  /** The system's error number if a tool did not start. */
  errno?: number | undefined
}

export const toFailure = (thrown: unknown): Failure => ({
  message: thrown instanceof Error ? thrown.message : String(thrown),
})
