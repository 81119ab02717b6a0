/** What each console provides for the cards of its builds. */
import type { InstallationAutomation } from '../../../shared/devkits/installer.ts'
import type { Launch, LaunchCommand, LauncherChannels } from '../../../shared/devkits/playstation/launcher.ts'
import type { DeployPlace, Package } from '../../../shared/devkits/playstation/records.ts'
import type { MainService } from '../../foundation/bridge/main-service.ts'
import type { Deploy } from '../kit/deploys.ts'
import type { PollAnswer } from '../kit/poll.ts'
import type { Polled } from '../kit/polled.ts'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'
import type { Titles } from './titles.ts'

export interface DeployCommand extends Omit<LaunchCommand, 'launchArgument'> {
  automationOption: InstallationAutomation
}

export interface Console {
  name: 'PS4' | 'PS5'
  /** The console's tab on the Devices page. */
  devicesPath: `/${string}`
  installer: {
    enqueue(command: DeployCommand): Promise<unknown>
    getReadonlyQueue(): Promise<DeployPlace[] | null | void>
  }
  launcher: MainService<LauncherChannels>
  stopGame(address: string, processId: string): Promise<PollAnswer<unknown> | null>
  useDevkits(): ConsoleDevkits
  /** The deploys of the build in this folder. */
  useDeploys(folder: string): Deploy<{ hostName: string }>[]
  /** The game that was launched from this machine. Only one can run at a time. */
  useLaunch(): Launch | null
  /** The game in the package of a build folder. */
  usePackage(folder: string): Polled<Package>
  /** The games that are installed and running on a devkit. See `findAddressToAsk`. */
  useTitles(address: string | null): Polled<Titles>
  /**
   * Whether "Other Devkits ..." sends the build to another devkit. Otherwise it opens the choice of the default
   * devkit.
   */
  sendsElsewhere: boolean
}

/** The tools can only ask a devkit that is on and connected to this machine. */
export const findAddressToAsk = (devkit: ConsoleDevkit | undefined): string | null =>
  devkit?.connection === 'connected' && devkit.isAwake ? devkit.address : null
