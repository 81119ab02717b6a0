/** Devkits as the screens of both consoles show them. Each console fills this in from what its own tools say. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Connection } from '../kit/badges.tsx'

export type Power = 'on' | 'resting' | 'standby' | 'suspended' | 'off' | 'coming on' | 'changing' | 'unknown'

export interface ConsoleDevkit {
  address: string
  /** Empty if the devkit has no name. */
  name: string
  /** Undefined until the devkit has answered, and null when it has told none. */
  sdkVersion: string | null | undefined
  /** The tools use it if no devkit is named. */
  isDefault: boolean
  power: Power
  /** It can take a build without being powered on first. */
  isAwake: boolean
  use: 'free' | 'in use' | 'unknown'
  connection: Connection
  /** The other member who uses it and would lose it. Null if it is free or connected to this machine. */
  holder: string | null
  isSettingDefault: boolean
  isRemoving: boolean
}

/**
 * The last four read the list afterwards and return whether the change was made, since exit codes say little. Null if
 * the list cannot be read, or if the same change was under way already.
 */
export interface ConsoleDevkits {
  /** In the order in which they are shown. Undefined until the tools have listed them once. */
  list: readonly ConsoleDevkit[] | undefined
  /** Why the last listing has failed. */
  failure: ErrorRecord | undefined
  refresh(): Promise<unknown>
  /** Reads a devkit again. Undefined if the tools don't know it, null if they cannot be asked. */
  look(address: string): Promise<ConsoleDevkit | undefined | null>
  add(addresses: string[]): Promise<Result<ErrorRecord, unknown>>
  connect(address: string, byForce?: boolean): Promise<boolean | null>
  setDefault(address: string): Promise<boolean | null>
  remove(address: string): Promise<boolean | null>
  turnOn(address: string): Promise<boolean | null>
}

export const findDefaultConsole = ({ list }: Pick<ConsoleDevkits, 'list'>): ConsoleDevkit | undefined =>
  list?.find(({ isDefault }) => isDefault)

/** Somebody is connected to it, here or elsewhere. */
export const isOnline = ({ connection, holder }: ConsoleDevkit): boolean =>
  connection === 'connected' || holder !== null
