/**
 * What the start-up hands to every feature of the main process. A feature finds the services that started
 * before it with `use`, and offers its own with `provide`; nothing keeps a list of them all.
 */
import type { ChannelTable } from '../../shared/bridge/channels.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import type { MainBridge } from '../bridge/bridge.ts'
import type { Shell } from '../shell/shell.ts'
import type { QuitGate } from './quit-gate.ts'
import type { LibsDirPath } from './tool-paths.ts'

/** The machine as values, so that tests can be Windows, offline or next Tuesday. */
export interface Machine {
  platform: NodePlatform
  arch: string
  env: Record<string, string | undefined>
  homeDir: string
  /** Where the system keeps the member's documents, pictures and so on, if not below `homeDir`. */
  personalFolders?: readonly string[]
  clock: Clock
  fetch: typeof globalThis.fetch
  /** Replaces values that are otherwise fixed when the hub is built, for development and tests. */
  buildVars?: Record<string, string>
  /** How long the desktop needs at the start before it takes dialogs, windows and the tray: 1,000 ms. */
  desktopPauseMs?: number
}

/** Names a service and ties its type to the name. */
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
  /** The folder under which everything lies that the hub keeps. */
  readonly userDataDir: string
  provide<T>(token: Service<T>, value: T): T
  /** Fails when the service has not started yet, which is a mistake in the start-up order. */
  use<T>(token: Service<T>): T
}

export interface Feature {
  readonly name: string
  /** Declared before the window loads. */
  readonly channels?: readonly ChannelTable[]
  /** An error record in reply ends the start with the dialog for its kind, a throw with the unexpected-error dialog. */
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
