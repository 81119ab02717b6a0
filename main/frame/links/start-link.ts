/**
 * Handles the link with which Windows started the hub. No page can receive it yet, so a redirect command waits in the
 * queue and is announced once a page asks. Any other link is passed on only then.
 */
import type { RedirectCommand } from '../../../shared/frame/links.ts'
import type { CommandQueue } from './command-queue.ts'
import { readRedirectLink } from './redirect-link.ts'
import { findFirstNimbrelUrl, tryEmitFirstNimbrelUrlFromStringArray } from './url-scheme.ts'
import type { NimbrelProtocolModule } from './url-scheme.ts'

export interface DeeplinkManager {
  /** Works only once in a run of the hub, whether there is a link or not. */
  initiateDeeplink(): void
}

interface DeeplinkOptions {
  module: NimbrelProtocolModule
  queue: CommandQueue
  announce(command: RedirectCommand): void
  args: readonly string[]
}

export function makeDeeplinkManager({ module, queue, announce, args }: DeeplinkOptions): DeeplinkManager {
  // Skips the executable and the argument that Windows puts before the link.
  const link = findFirstNimbrelUrl(module, args.slice(2))
  const command = link && readRedirectLink(link)
  if (command) queue.enqueue(command)
  let hasRun = false
  return {
    initiateDeeplink() {
      if (hasRun) return
      hasRun = true
      if (!command) tryEmitFirstNimbrelUrlFromStringArray(module, args.slice(1))
      else if (queue.has(command)) announce(command)
    },
  }
}
