/** The builds behind one card: the installed one, and the one on offer. */
import type {
  BuildBinding,
  InstalledBuild,
} from '../installation-orchestration/installation-orchestration.ts'
import type { BuildInfoBasicManifest, BuildInfoStatus } from '../../shared/api/build-info/records.ts'
import type { BuildTarget } from '../../shared/api/builds/build-target.ts'
import type { BuildComplete } from '../../shared/api/builds/records.ts'
import type { Channel } from '../../shared/api/channels/records.ts'
import type { Game } from '../../shared/api/games/records.ts'
import type {
  SmartBuildManifest,
  SmartBuildManifestStatusRecord,
} from '../../shared/api/smart-builds/records.ts'
import type { Track } from '../../shared/api/tracks/records.ts'
import type { GameVersion } from '../../shared/api/versions/records.ts'
import type { ControlReference } from '../../shared/installers/control-reference.ts'
import type { ProgressSmartBuild } from '../../shared/installers/smart-build-stores.ts'

export interface GameInfo {
  namespace: string
  game: Pick<Game, 'id' | 'name'>
}

export type SmartManifest = SmartBuildManifest & Pick<SmartBuildManifestStatusRecord, 'status_string'>

/** A build as the backend describes it. */
export interface DestinationBuild {
  build: BuildComplete
  version: Pick<GameVersion, 'id' | 'version_string'>
  /** Null if the service for plain builds does not know the build. */
  buildInfoBasicStatusPair: { status: BuildInfoStatus; basic: BuildInfoBasicManifest | null } | null
  smartBuildManifest: SmartManifest | null
  /** True if it could not be read whether the build has files. */
  isUnread?: boolean
}

export interface BuildToPlay extends DestinationBuild {
  binding: BuildBinding
  /** Only for a plain build. Null until they have loaded. */
  defaultLaunchArguments: string | null
}

/** The installed build of the card, and its state. */
export interface CardBuild
  extends DestinationBuild, Pick<InstalledBuild, 'state' | 'folder' | 'isOnConsole'> {
  binding: BuildBinding
  /** The build that Play starts. During an update, that is the previous build. */
  toPlay: BuildToPlay
  isSmart: boolean
  /** The game is running, perhaps several times. */
  isRunningMultiInstance: boolean
  /** A verify or repair is queued, because the installer is busy with another build. */
  isCheckWaiting: boolean
  /** Only for a smart build: how far its download was when it was paused. */
  savedProgress: ProgressSmartBuild | null
}

export interface CardInstallation {
  gameInfo: GameInfo
  /** Null for a track without a build whose platform is unknown to the backend. */
  target: BuildTarget | null
  track: Track | null
  channel: Channel | null
  /** Identifies what is installed for this card. */
  controlReference: ControlReference | null
  current: CardBuild | null
  /** The build that a running update replaces, until it is gone. */
  before: InstalledBuild['before']
  destination: DestinationBuild | null
  /**
   * Whether the backend has returned the builds' records. If it has not, the card shows what this machine knows of an
   * installed build.
   */
  records: 'known' | 'asked for' | 'unreachable' | 'deleted'
}

/** The build that the card describes: the one that Play starts, or the one on offer if nothing is installed. */
export const findShown = ({ current, destination }: CardInstallation): DestinationBuild | null =>
  current?.toPlay ?? destination

/** What an installer needs to download the build. Null if the build has no files to install. */
export const manifestOf = ({
  buildInfoBasicStatusPair: plain,
  smartBuildManifest: smart,
}: DestinationBuild) => plain?.basic ?? (smart?.status_string === 'BUILD_READY' ? smart : null)

/** The build's default launch arguments, used unless its track has others. Null while they are unknown. */
export const argumentsOf = ({ smartBuildManifest, defaultLaunchArguments }: BuildToPlay): string | null =>
  smartBuildManifest?.default_launch_process.launch_argument ?? defaultLaunchArguments

export const sizeOf = (build: DestinationBuild): number =>
  build.buildInfoBasicStatusPair?.basic?.appSize ?? build.smartBuildManifest?.size ?? 0
