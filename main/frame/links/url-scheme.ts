/** The hub's own URL scheme, through which browsers and other programs send it links. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { silentUrlBuilder } from '../../../shared/text/urls.ts'
import type { Shell } from '../../shell/shell.ts'

export type NimbrelProtocolModuleEvents = BaseAppEvent<{ call: string }>

export interface NimbrelProtocolModule {
  readonly events: NimbrelProtocolModuleEvents
  /** Includes the colon. */
  readonly protocol: string
  /** Registers the hub as the system's handler of the scheme. */
  init(): void
  isNimbrelUrl(link: URL): boolean
  tryEmitNimbrelUrl(link: URL): void
}

const stripColonFromProtocol = (protocol: string): string => protocol.replace(/:$/, '')

/** The command line that starts this hub. In development, that is a runtime with the hub as its argument. */
function getSelfExecuteCommand({ vars }: AppVars, { paths }: Shell): string[] {
  return vars.DIRECTIVE_DEVELOPMENT_MODE ? [paths.exe, paths.app] : [paths.exe]
}

/** Null when the build has no valid scheme. The hub then handles no links. */
export const parseSchemeUrl = ({ vars }: AppVars): URL | null => silentUrlBuilder(vars.REDIRECT_URI)

/** For the installer's events, which are handled before the hub knows its own command line. */
export function setAsDefaultProtocolClient(shell: Shell, { protocol }: URL): void {
  shell.urlScheme.register(stripColonFromProtocol(protocol))
}

export function removeAsDefaultProtocolClient(shell: Shell, { protocol }: URL): void {
  shell.urlScheme.unregister(stripColonFromProtocol(protocol))
}

export function makeModule(shell: Shell, appVars: AppVars, { protocol }: URL): NimbrelProtocolModule {
  const events: NimbrelProtocolModuleEvents = new BaseAppEvent()
  const isNimbrelUrl = (link: URL) => link.protocol === protocol
  return {
    events,
    protocol,
    init() {
      const command = getSelfExecuteCommand(appVars, shell)
      shell.urlScheme.register(stripColonFromProtocol(protocol), command)
    },
    isNimbrelUrl,
    tryEmitNimbrelUrl(link) {
      if (isNimbrelUrl(link)) events.emit('call', link.href)
    },
  }
}

export function findFirstNimbrelUrl(module: NimbrelProtocolModule, texts: readonly string[]): URL | null {
  for (const text of texts) {
    const link = silentUrlBuilder(text)
    if (link && module.isNimbrelUrl(link)) return link
  }
  return null
}

export function tryEmitFirstNimbrelUrlFromStringArray(
  module: NimbrelProtocolModule,
  texts: readonly string[],
): void {
  const link = findFirstNimbrelUrl(module, texts)
  if (link) module.tryEmitNimbrelUrl(link)
}
