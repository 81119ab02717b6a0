/** Something that the hub asked of the shell, under the name of the operation. */
export interface RecordedRequest {
  what: string
  value: unknown
}

export interface Recorder {
  readonly record: RecordedRequest[]
  note(what: string, value?: unknown): void
  /** The values of all requests of one name, oldest first. */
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
