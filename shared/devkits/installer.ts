/** What the install queues of all platforms have in common, as far as the page sees it. */
import { channelTable, endpoint, named, publication } from '../bridge/channels.ts'
import type { Endpoint, Publication } from '../bridge/channels.ts'
import {
  list,
  literal,
  nothing,
  nullable,
  number,
  optional,
  record,
  refine,
  text,
  trusted,
  union,
} from '../core/codec.ts'
import type { Codec, TypeOf } from '../core/codec.ts'
import type { ErrorRecord } from '../core/errors.ts'

/**
 * The address or serial number of a devkit. Other members may have typed it, and the vendors' tools take whatever
 * begins with a dash or a slash for an option. Without any address they would work on their default devkit.
 */
export const DevkitAddressCodec = refine(text, 'DevkitAddress', (address) => /^(?![-/])\S+$/.test(address))

/** What follows a successful install. */
export const InstallationAutomationCodec = union(
  record({ withLaunch: literal(false) }),
  record({ withLaunch: literal(true), launchArgument: optional(text) }),
)
export type InstallationAutomation = TypeOf<typeof InstallationAutomationCodec>

export const InstallSuccessCodec = record({ type: literal('install-success') })
export type InstallSuccess = TypeOf<typeof InstallSuccessCodec>

/** In percent. */
export const InstallProgressCodec = record({ type: literal('install-progress'), progress: number })
export type InstallProgress = TypeOf<typeof InstallProgressCodec>

/** What is no number would reach the page as null. */
export const makeInstallProgress = (percent: number): InstallProgress => ({
  type: 'install-progress',
  progress: Number.isFinite(percent) ? percent : 0,
})

/** What a runner says of one install. The command comes back as the page sent it. */
export interface Told<Command, Body> {
  command: Command
  body: Body
}

/** `Message` is what the platform tells of an install beside its success. */
export type InstallerChannels<Command, Message = never> = {
  /** Does nothing while an equal command waits or runs. */
  enqueue: Endpoint<Command, null>
  /** Takes equal commands off the queue, and stops the install if it is the running one. */
  cancel: Endpoint<Command, null>
  /** The running command first. Null without the platform's tools. */
  getReadonlyQueue: Endpoint<null, Command[] | null>
  getInstallingCommand: Endpoint<null, Command | null>
  onEnqueue: Publication<Command>
  onCancelled: Publication<Command>
  onInstallingCommandChanged: Publication<Command | null>
  onMessage: Publication<Told<Command, Message | InstallSuccess>>
  onError: Publication<Told<Command, ErrorRecord>>
}

export const installerChannels = <Command, Message = never>(
  root: string,
  command: Codec<Command>,
): InstallerChannels<Command, Message> =>
  channelTable(
    { root, messages: 'events' },
    {
      enqueue: endpoint(command),
      cancel: endpoint(command),
      getReadonlyQueue: endpoint(nothing, nullable(list(command))),
      getInstallingCommand: endpoint(nothing, nullable(command)),
      onEnqueue: named('enqueue', publication(command)),
      onCancelled: named('cancelled', publication(command)),
      onInstallingCommandChanged: named('installingCommandChanged', publication(nullable(command))),
      onMessage: named('runner/message', publication(trusted<Told<Command, Message | InstallSuccess>>())),
      onError: named('runner/error', publication(trusted<Told<Command, ErrorRecord>>())),
    },
  )
