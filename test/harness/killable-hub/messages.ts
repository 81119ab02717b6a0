/** What passes between a test and the process in which its hub runs. */

export interface HubProcessOptions {
  folder: string
  buildVars: Record<string, string>
  env?: Record<string, string>
  /** How many times faster than real time the hub's clock runs. */
  speed: number
  death: Death | null
}

/** The process ends before a file or folder is changed, once so many changes were made. */
export interface Death {
  afterChanges: number
  /** Only changes that match count: a pattern for the path, a blank and the kind, such as "/games/a.pak rename". */
  like?: string
}

/** The next so many changes below a folder fail with this code. Emptied folders can still be removed. */
export interface Refusals {
  folder: string
  changes: number
  code: string
}

export type ToHub =
  | { kind: 'invoke'; id: number; name: string; value: unknown }
  | { kind: 'send'; name: string; value: unknown }
  | { kind: 'on'; name: string }
  | { kind: 'die'; death: Death | null }
  | { kind: 'refuse'; refusals: Refusals }
  | { kind: 'quit' }

export type FromHub =
  | { kind: 'started' }
  | { kind: 'reply'; id: number; value: unknown }
  | { kind: 'failure'; id: number; message: string }
  | { kind: 'event'; name: string; value: unknown }
