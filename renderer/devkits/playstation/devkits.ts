/** Devkits as the screens of both consoles show them. Each console fills this in from what its own tools say. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Connection } from '../kit/badges.tsx'

export type Power = 'on' | 'resting' | 'standby' | 'suspended' | 'off' | 'coming on' | 'changing' | 'unknown'

export interface ConsoleDevkit {
  address: string
  /** Empty for one that nobody has named. */
  name: string
  /** Undefined until the devkit has answered, and null when it has told none. */
  sdkVersion: string | null | undefined
  /** The tools work with it when none is named. */
  isDefault: boolean
  power: Power
  /** It can take a build without being powered on first. */
  isAwake: boolean
  use: 'free' | 'in use' | 'unknown'
  connection: Connection
  /** Whom connecting would take it from. Null for nobody, and for the member at this machine. */
  holder: string | null
  isSettingDefault: boolean
  isRemoving: boolean
}

/**
 * The last four give whether the list says afterwards that it is done, for the tools' exit codes say little. Null when
 * it says nothing, and when the same was being done already.
 */
export interface ConsoleDevkits {
  /** In the order in which they are shown. Undefined until the tools have listed them once. */
  list: readonly ConsoleDevkit[] | undefined
  /** Why the last listing has failed. */
  failure: ErrorRecord | undefined
  refresh(): Promise<unknown>
  /** How the tools have a devkit now. Undefined for one that they don't know, null while they tell nothing. */
  look(address: string): Promise<ConsoleDevkit | undefined | null>
  add(addresses: string[]): Promise<Result<ErrorRecord, unknown>>
  connect(address: string, byForce?: boolean): Promise<boolean | null>
  setDefault(address: string): Promise<boolean | null>
  remove(address: string): Promise<boolean | null>
  turnOn(address: string): Promise<boolean | null>
}

export const findDefault = ({ list }: Pick<ConsoleDevkits, 'list'>): ConsoleDevkit | undefined =>
  list?.find(({ isDefault }) => isDefault)

/** Somebody works with it, whoever that is. */
export const isOnline = ({ connection, holder }: ConsoleDevkit): boolean =>
  connection === 'connected' || holder !== null
