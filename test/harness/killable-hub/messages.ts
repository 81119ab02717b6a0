/** What passes between a test and the process in which its hub runs. */

export interface HubProcessOptions {
  folder: string
  buildVars: Record<string, string>
  /** How many times faster than real time the hub's clock runs. */
  speed: number
  /** Dies before the next change of a file, once so many were made. */
  changesLeft: number | null
}

/** The next so many changes below a folder fail with this code. */
export interface Refusals {
  folder: string
  changes: number
  code: string
}

export type ToHub =
  | { kind: 'invoke'; id: number; name: string; value: unknown }
  | { kind: 'send'; name: string; value: unknown }
  | { kind: 'on'; name: string }
  | { kind: 'dieAfter'; changes: number }
  | { kind: 'refuse'; refusals: Refusals }
  | { kind: 'quit' }

export type FromHub =
  | { kind: 'started' }
  | { kind: 'reply'; id: number; value: unknown }
  | { kind: 'failure'; id: number; message: string }
  | { kind: 'event'; name: string; value: unknown }
