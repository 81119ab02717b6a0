/**
 * Devkits in the form that the screens of both consoles use. Each console creates them from the output of its own
 * tools.
 */
import type { Device } from '../../../shared/api/devices/records.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Connection } from '../kit/badges.tsx'

export type Power = 'on' | 'resting' | 'standby' | 'suspended' | 'off' | 'coming on' | 'changing' | 'unknown'

export interface ConsoleDevkit {
  address: string
  /** Empty if the devkit has no name. */
  name: string
  /** Undefined until the devkit has answered, and null if it has reported no version. */
  sdkVersion: string | null | undefined
  /** The tools use this devkit if none is named. */
  isDefault: boolean
  power: Power
  /** The devkit can take a build without being powered on first. */
  isAwake: boolean
  use: 'free' | 'in use' | 'unknown'
  connection: Connection
  /** Another member who uses the devkit and would lose it. Null if it is free or connected to this machine. */
  holder: string | null
  isSettingDefault: boolean
  isRemoving: boolean
}

/**
 * The last four functions read the list afterwards and resolve to whether the change was made, since exit codes say
 * little. They resolve to null if the list cannot be read, or if the same change is already running.
 */
export interface ConsoleDevkits {
  /** In the order on the screen. Undefined until the tools have listed the devkits once. */
  list: readonly ConsoleDevkit[] | undefined
  /** Why the last listing has failed. */
  failure: ErrorRecord | undefined
  refresh(): Promise<unknown>
  /** Reads a devkit again. Undefined if the tools do not know it, and null if they cannot be asked. */
  look(address: string): Promise<ConsoleDevkit | undefined | null>
  add(addresses: string[]): Promise<Result<ErrorRecord, unknown>>
  /** Adds a devkit that the member has named. Null if it is being added already. */
  addByMember(address: string): Promise<Result<ErrorRecord, unknown> | null>
  /** The addresses for which `addByMember` is running. */
  adding: readonly string[]
  connect(address: string, byForce?: boolean): Promise<boolean | null>
  setDefault(address: string): Promise<boolean | null>
  remove(address: string): Promise<boolean | null>
  turnOn(address: string): Promise<boolean | null>
}

export const findDefaultConsole = ({ list }: Pick<ConsoleDevkits, 'list'>): ConsoleDevkit | undefined =>
  list?.find(({ isDefault }) => isDefault)

/** Finds a device of the studio among the devkits of this machine. */
export const findDevkitOf = (
  { ip_address }: Pick<Device, 'ip_address'>,
  { list }: Pick<ConsoleDevkits, 'list'>,
): ConsoleDevkit | undefined => list?.find(({ address }) => address === ip_address.trim())

/** Whether somebody is connected to the devkit, from this machine or another one. */
export const isOnline = ({ connection, holder }: ConsoleDevkit): boolean =>
  connection === 'connected' || holder !== null
