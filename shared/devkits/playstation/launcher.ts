/** Starts games on the devkits of one console, one at a time. */
import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import { nothing, nullable, number, optional, record, text, trusted } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import type { ErrorRecord } from '../../core/errors.ts'
import { DevkitAddressCodec } from '../installer.ts'

export const LaunchCommandCodec = record({
  hostName: DevkitAddressCodec,
  appDirectory: text,
  additionalData: record({ gameName: text }),
  /** As the member typed it. */
  launchArgument: optional(text),
})
export type LaunchCommand = TypeOf<typeof LaunchCommandCodec>

/** A launch in progress. Its title is known once the package was read. */
export type Launch = LaunchCommand & { titleId?: string }

/** How a game has ended, by what its run tool says. */
export const makeLaunchExits = <const Console extends string>(console: Console) => ({
  killed: makeSerializableErrorCodec(`${console}LaunchKilled` as const, noData),
  /** Also every launch that the member has cancelled. */
  stopped: makeSerializableErrorCodec(`${console}LaunchStopped` as const, noData),
  exitTextSeen: makeSerializableErrorCodec(`${console}LaunchExitTextSeen` as const, noData),
  loadFailedMayNeedReboot: makeSerializableErrorCodec(
    `${console}LaunchLoadFailedMayNeedReboot` as const,
    noData,
  ),
  loadFailed: makeSerializableErrorCodec(`${console}LaunchLoadFailed` as const, noData),
  timeout: makeSerializableErrorCodec(`${console}LaunchTimeout` as const, noData),
  targetInUse: makeSerializableErrorCodec(`${console}LaunchTargetInUse` as const, noData),
  /** Also a game that has ended by itself. */
  unknown: makeSerializableErrorCodec(
    `${console}LaunchUnknownError` as const,
    record({ code: nullable(number), signal: nullable(text) }),
  ),
})
export type LaunchExits<Console extends string = string> = ReturnType<typeof makeLaunchExits<Console>>

export interface LaunchExit {
  command: Launch
  /** One of the launch exits of the console. */
  message: ErrorRecord
  /** What the run tool wrote to both its streams in the first seconds. */
  stdout: string
}

/** The game could not be started. */
export interface LaunchFailure {
  command: Launch
  error: ErrorRecord
}

/** Every request answers null without the console's tools. */
export const launcherChannels = (root: string) =>
  channelTable(
    { root, messages: 'events' },
    {
      getStatus: endpoint(nothing, nullable(trusted<Launch>())),
      /** Answers when the game has ended, or at once while another one runs. */
      launch: endpoint(LaunchCommandCodec),
      /** Asks the game to stop. A second time within a moment, the run tool is killed. */
      cancel: endpoint(),
      onExit: named('exit', publication(trusted<LaunchExit>())),
      onError: named('error', publication(trusted<LaunchFailure>())),
      onStatusChanged: named('statusChanged', publication(trusted<Launch | null>())),
    },
  )
export type LauncherChannels = ReturnType<typeof launcherChannels>
