/** A call that the hub made to the shell, under the name of the operation. */
export interface RecordedRequest {
  what: string
  value: unknown
}

export interface Recorder {
  readonly record: RecordedRequest[]
  note(what: string, value?: unknown): void
  /** Returns the values of all calls with this name, oldest first. */
  recorded(what: string): unknown[]
}

export function makeRecorder(): Recorder {
  const record: RecordedRequest[] = []
  return {
    record,
    note: (what, value = null) => void record.push({ what, value }),
    recorded: (what) => record.filter((request) => request.what === what).map((request) => request.value),
  }
}
