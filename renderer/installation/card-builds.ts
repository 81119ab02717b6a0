/** What is known of the builds behind one card: the one that is installed, and the one on offer. */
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

/** What the backend knows of a build. */
export interface DestinationBuild {
  build: BuildComplete
  version: Pick<GameVersion, 'id' | 'version_string'>
  /** Null for a build that the backend of plain builds does not know. */
  buildInfoBasicStatusPair: { status: BuildInfoStatus; basic: BuildInfoBasicManifest | null } | null
  smartBuildManifest: SmartManifest | null
  /** Nobody could say whether it has any files. */
  isUnread?: boolean
}

export interface BuildToPlay extends DestinationBuild {
  binding: BuildBinding
  /** Those of a plain build; null until the backend has told them. */
  defaultLaunchArguments: string | null
}

/** The build that is installed for the card, and how it stands. */
export interface CardBuild
  extends DestinationBuild, Pick<InstalledBuild, 'state' | 'folder' | 'isOnConsole'> {
  binding: BuildBinding
  /** What Play starts: until an update is complete, the build before. */
  toPlay: BuildToPlay
  isSmart: boolean
  /** The game runs, perhaps several times. */
  isRunningMultiInstance: boolean
  /** Its check or its repair waits for the installer, which is busy with another build. */
  isCheckWaiting: boolean
  /** Of a smart build: how far its download was when it was paused. */
  savedProgress: ProgressSmartBuild | null
}

export interface CardInstallation {
  gameInfo: GameInfo
  /** Null for a track that has no build yet, and whose platform the backend does not list. */
  target: BuildTarget | null
  track: Track | null
  channel: Channel | null
  /** Ties the card to what is installed for it. */
  controlReference: ControlReference | null
  current: CardBuild | null
  /** The build that a running update replaces, as long as it is there. */
  before: InstalledBuild['before']
  destination: DestinationBuild | null
  /**
   * Whether the backend has told of the builds. Of an installed one that it tells nothing of, the card shows what this
   * machine knows.
   */
  records: 'known' | 'asked for' | 'unreachable' | 'deleted'
}

/** The build that the card is about: the one that Play starts, or without any the one on offer. */
export const findShown = ({ current, destination }: CardInstallation): DestinationBuild | null =>
  current?.toPlay ?? destination

/** What an installer needs to get the build. Null when there is nothing that could be installed. */
export const manifestOf = ({
  buildInfoBasicStatusPair: plain,
  smartBuildManifest: smart,
}: DestinationBuild) => plain?.basic ?? (smart?.status_string === 'BUILD_READY' ? smart : null)

/** With which the build starts unless its track has others. Null while nobody knows. */
export const argumentsOf = ({ smartBuildManifest, defaultLaunchArguments }: BuildToPlay): string | null =>
  smartBuildManifest?.default_launch_process.launch_argument ?? defaultLaunchArguments

export const sizeOf = (build: DestinationBuild): number =>
  build.buildInfoBasicStatusPair?.basic?.appSize ?? build.smartBuildManifest?.size ?? 0
