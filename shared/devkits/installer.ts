/** The page's access to the install queue. The queues of all platforms have these channels. */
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
 * The address or serial number of a devkit. Other members may have typed it. The vendors' tools would treat a leading
 * dash or slash as an option, and would use their default devkit for an empty address.
 */
export const DevkitAddressCodec = refine(text, 'DevkitAddress', (address) => /^(?![-/])\S+$/.test(address))

/** Whether to launch the game after a successful install. */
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

/** JSON turns NaN and Infinity into null, so they are sent as 0. */
export const makeInstallProgress = (percent: number): InstallProgress => ({
  type: 'install-progress',
  progress: Number.isFinite(percent) ? percent : 0,
})

/** A message about one install. `command` is the command as the page sent it. */
export interface Told<Command, Body> {
  command: Command
  body: Body
}

/** `Message` is the type of the platform's own messages, in addition to the success message. */
export type InstallerChannels<Command, Message = never> = {
  /** Does nothing if an equal command is waiting or running. */
  enqueue: Endpoint<Command, null>
  /** Removes equal commands from the queue and stops the install if it is running. */
  cancel: Endpoint<Command, null>
  /** The running command comes first. Null without the platform's tools. */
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
