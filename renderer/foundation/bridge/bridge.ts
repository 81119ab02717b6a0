/** The page's ends of the bridge. Every proxy of a main-process service is made of these four. */
import type { Endpoint, MappedPublication, Publication, SyncObject } from '../../../shared/bridge/channels.ts'
import {
  makeChannelSubscriber,
  makeClientEndpoint,
  makeMappedChannelSubscriber,
  makeSyncObjectConsumer,
} from '../../../shared/bridge/client.ts'
import type { PageShell } from '../../../shared/bridge/page-shell.ts'

declare global {
  interface Window {
    /** Put there by the desktop shell before the page's own code runs. */
    hubShell?: PageShell
  }
}

function requirePageShell(): PageShell {
  if (!window.hubShell) throw new Error('NO_IPC_RENDERER')
  return window.hubShell
}

export const makeIpcBridgeClientEndpoint = <Argument, Reply>(endpoint: Endpoint<Argument, Reply>) =>
  makeClientEndpoint(requirePageShell(), endpoint)

export const makeIpcSyncObjectProviderConsumer = <Value>(object: SyncObject<Value>) =>
  makeSyncObjectConsumer(requirePageShell(), object)

export const makeSubscriber = <Payload>(publication: Publication<Payload>) =>
  makeChannelSubscriber(requirePageShell(), publication)

export const makeMappedSubscriber = <Payload>(publication: MappedPublication<Payload>) =>
  makeMappedChannelSubscriber(requirePageShell(), publication)
