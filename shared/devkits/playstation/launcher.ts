/** Starts games on the devkits of one console type. Only one game runs at a time. */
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
  /** As typed by the member. */
  launchArgument: optional(text),
})
export type LaunchCommand = TypeOf<typeof LaunchCommandCodec>

/** A running launch. `titleId` is set after the package has been read. */
export type Launch = LaunchCommand & { titleId?: string }

/** How a game ended, according to the console's run tool. */
export const makeLaunchExits = <const Console extends string>(console: Console) => ({
  killed: makeSerializableErrorCodec(`${console}LaunchKilled` as const, noData),
  /** Also used for all launches that the member cancels. */
  stopped: makeSerializableErrorCodec(`${console}LaunchStopped` as const, noData),
  exitTextSeen: makeSerializableErrorCodec(`${console}LaunchExitTextSeen` as const, noData),
  loadFailedMayNeedReboot: makeSerializableErrorCodec(
    `${console}LaunchLoadFailedMayNeedReboot` as const,
    noData,
  ),
  loadFailed: makeSerializableErrorCodec(`${console}LaunchLoadFailed` as const, noData),
  timeout: makeSerializableErrorCodec(`${console}LaunchTimeout` as const, noData),
  targetInUse: makeSerializableErrorCodec(`${console}LaunchTargetInUse` as const, noData),
  /** Also used for a game that ends by itself. */
  unknown: makeSerializableErrorCodec(
    `${console}LaunchUnknownError` as const,
    record({ code: nullable(number), signal: nullable(text) }),
  ),
})
export type LaunchExits<Console extends string = string> = ReturnType<typeof makeLaunchExits<Console>>

export interface LaunchExit {
  command: Launch
  /** One of the console's `LaunchExits`. */
  message: ErrorRecord
  /** The output and errors of the run tool during the first seconds. */
  stdout: string
}

/** The game could not be started. */
export interface LaunchFailure {
  command: Launch
  error: ErrorRecord
}

/** All requests return null without the console's tools. */
export const launcherChannels = (root: string) =>
  channelTable(
    { root, messages: 'events' },
    {
      getStatus: endpoint(nothing, nullable(trusted<Launch>())),
      /** Returns when the game has ended, or immediately if another one is running. */
      launch: endpoint(LaunchCommandCodec),
      /** Asks the game to stop. A second call soon after kills the run tool. */
      cancel: endpoint(),
      onExit: named('exit', publication(trusted<LaunchExit>())),
      onError: named('error', publication(trusted<LaunchFailure>())),
      onStatusChanged: named('statusChanged', publication(trusted<Launch | null>())),
    },
  )
export type LauncherChannels = ReturnType<typeof launcherChannels>
