/**
 * What the start-up passes to every feature of the main process. A feature gets the services that started before it
 * with `use` and offers its own with `provide`, so no central list of them exists.
 */
import type { ChannelTable } from '../../shared/bridge/channels.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import type { MainBridge } from '../bridge/bridge.ts'
import type { Shell } from '../shell/shell.ts'
import type { QuitGate } from './quit-gate.ts'
import type { LibsDirPath } from './tool-paths.ts'

/** The machine as plain values, so that tests can simulate Windows, a missing network or another date. */
export interface Machine {
  platform: NodePlatform
  arch: string
  env: Record<string, string | undefined>
  homeDir: string
  /** The member's folders for documents, pictures and so on, which may lie outside `homeDir`. */
  personalFolders?: readonly string[]
  clock: Clock
  fetch: typeof globalThis.fetch
  /** Overrides values that are otherwise fixed at build time, for development and tests. */
  buildVars?: Record<string, string>
  /** How long to wait at the start until the desktop accepts dialogs, windows and the tray icon. 1,000 by default. */
  desktopPauseMs?: number
}

/** The key of a service, which also carries the service's type. */
export interface Service<T> {
  readonly name: string
  readonly typeOnly?: T
}

export const service = <T>(name: string): Service<T> => ({ name })

export interface Hub extends QuitGate {
  readonly shell: Shell
  readonly machine: Machine
  readonly appVars: AppVars
  readonly libs: LibsDirPath
  readonly bridge: MainBridge
  /** The folder that contains everything the hub stores. */
  readonly userDataDir: string
  provide<T>(token: Service<T>, value: T): T
  /** Throws when the service has not started yet, which means that the start-up order is wrong. */
  use<T>(token: Service<T>): T
}

export interface Feature {
  readonly name: string
  /** Registered before the window loads. */
  readonly channels?: readonly ChannelTable[]
  /**
   * A returned error record ends the start with the dialog for its kind. A thrown error ends it with the dialog for
   * unexpected errors.
   */
  start(hub: Hub): unknown
}

export function makeServices(): Pick<Hub, 'provide' | 'use'> {
  const services = new Map<Service<unknown>, unknown>()
  return {
    provide(token, value) {
      services.set(token, value)
      return value
    },
    use<T>(token: Service<T>): T {
      if (!services.has(token)) throw new Error(`The service '${token.name}' has not started yet`)
      return services.get(token) as T
    },
  }
}
