/** The messages between a test and the process of its hub. */

export interface HubProcessOptions {
  folder: string
  buildVars: Record<string, string>
  env?: Record<string, string>
  /** How many times faster than real time the hub's clock runs. */
  speed: number
  death: Death | null
}

/** Kills the process right before it changes a file or folder, after this many changes. */
export interface Death {
  afterChanges: number
  /**
   * Counts only matching changes. A pattern for the path, a space and the kind of change, such as "/games/a.pak
   * rename".
   */
  like?: string
}

/** Makes the next changes below a folder fail with this code. Empty folders can still be removed. */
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
