/** The polls that both consoles share. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { LauncherChannels } from '../../../shared/devkits/playstation/launcher.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import type { MainService } from '../../foundation/bridge/main-service.ts'
import { orFailure } from '../kit/poll.ts'
import type { PollAnswer } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import type { Titles } from './titles.ts'

/** The game that was launched from this machine. Only one can run at a time. */
export function launchOf({ getStatus, onStatusChanged }: MainService<LauncherChannels>) {
  const useStatus = polled({
    read: async () => right((await getStatus()) ?? null),
    follow: onStatusChanged,
  })
  return () => useStatus(true).data ?? null
}

interface TitlesOptions {
  installer: { onInstallingCommandChanged(tell: () => void): Unsubscribe }
  launcher: MainService<LauncherChannels>
  listInstalled(address: string): Promise<Titles['installed'] | null>
  listRunning(address: string): Promise<Titles['running'] | null>
}

/**
 * The games on the devkit with this address. The tools can ask only a devkit that is on and connected to this machine.
 */
export const titlesOf = ({ installer, launcher, listInstalled, listRunning }: TitlesOptions) =>
  polled({
    everyMs: 5000,
    async read(address: string) {
      const installed = orFailure(await listInstalled(address))
      return right<Titles>({ installed, running: orFailure(await listRunning(address)) })
    },
    follow(tell) {
      const stops = [installer.onInstallingCommandChanged(tell), launcher.onStatusChanged(tell)]
      return () => stops.forEach((stop) => stop())
    },
  })

/** The game in the package of a build folder, which must contain exactly one. */
export const packageOf = (
  findFile: (folder: string) => Promise<Result<ErrorRecord, string>>,
  readFile: (file: string) => Promise<PollAnswer<Package> | null>,
) =>
  polled({
    everyMs: 30_000,
    async read(folder: string) {
      const file = await findFile(folder)
      return isLeft(file) ? file : orFailure(await readFile(file.right))
    },
  })
