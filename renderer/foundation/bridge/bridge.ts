/** The page's side of the bridge to the main process. All proxies of main-process services use these functions. */
import type {
  BareMessage,
  Endpoint,
  MappedPublication,
  Publication,
  SyncObject,
} from '../../../shared/bridge/channels.ts'
import {
  listenToBareMessages,
  makeChannelSubscriber,
  makeClientEndpoint,
  makeMappedChannelSubscriber,
  makeSyncObjectConsumer,
} from '../../../shared/bridge/client.ts'
import type { MappedSubscriber, Subscriber } from '../../../shared/bridge/client.ts'
import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { memoize } from '../../../shared/core/cache.ts'

declare global {
  interface Window {
    /** Set by the desktop shell before the page's own code runs. */
    hubShell?: PageShell
  }
}

function requirePageShell(): PageShell {
  if (!window.hubShell) throw new Error('NO_IPC_RENDERER')
  return window.hubShell
}

/** The path of a dropped file or folder. Call it while the drop event is being handled. */
export const pathOfDropped = (file: File): Promise<string> => requirePageShell().pathForFile(file)

export const makeIpcBridgeClientEndpoint = <Argument, Reply>(endpoint: Endpoint<Argument, Reply>) =>
  makeClientEndpoint(requirePageShell(), endpoint)

export const makeIpcSyncObjectProviderConsumer = <Value>(object: SyncObject<Value>) =>
  makeSyncObjectConsumer(requirePageShell(), object)

export const listenToMessages = <Payload>(
  message: BareMessage<Payload>,
  listener: (payload: Payload) => unknown,
) => listenToBareMessages(requirePageShell(), message, listener)

// Each screen creates its own subscribers, but all that use the same channel share one listener of the shell and one
// list of watched ids: a second list would replace the first in the main process.
const subscribersOf = memoize((shell: PageShell) =>
  memoize((publication: Publication<unknown>) => makeChannelSubscriber(shell, publication)),
)
const mappedSubscribersOf = memoize((shell: PageShell) =>
  memoize((publication: MappedPublication<unknown>) => makeMappedChannelSubscriber(shell, publication)),
)

export const makeSubscriber = <Payload>(publication: Publication<Payload>) =>
  subscribersOf(requirePageShell())(publication) as Subscriber<Payload>

export const makeMappedSubscriber = <Payload>(publication: MappedPublication<Payload>) =>
  mappedSubscribersOf(requirePageShell())(publication) as MappedSubscriber<Payload>
