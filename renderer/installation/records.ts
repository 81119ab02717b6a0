/** What is known of the builds behind one card: the one that is installed, and the one on offer. */
import type {
  BuildBinding,
  InstalledBuild as BuildOnMachine,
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
}

/** How the engine has the build that serves the card. */
export interface HeldByCard extends Pick<BuildOnMachine, 'state' | 'folder' | 'toPlay' | 'isOnConsole'> {
  binding: BuildBinding
  isSmart: boolean
  /** The game runs, perhaps several times. */
  isRunningMultiInstance: boolean
  /** Its check or its repair waits for the installer, which is busy with another build. */
  isCheckWaiting: boolean
  /** Of a smart build: how far its download was when it was paused. */
  savedProgress: ProgressSmartBuild | null
  /** Those of a plain build, as soon as the backend has told them. */
  defaultLaunchArguments: string
}

export interface InstalledBuild extends DestinationBuild, HeldByCard {}

export interface CardInstallation {
  gameInfo: GameInfo
  /** Null for a track that has no build yet, and whose platform the backend does not list. */
  target: BuildTarget | null
  track: Track | null
  channel: Channel | null
  /** Ties the card to what is installed for it. */
  controlReference: ControlReference | null
  current: InstalledBuild | null
  /** The build that a running update replaces, as long as it is there. */
  before: BuildOnMachine['before']
  destination: DestinationBuild | null
  /**
   * Whether the backend has told of the builds. Of an installed one that it tells nothing of, the card shows what this
   * machine knows.
   */
  records: 'known' | 'asked for' | 'unreachable' | 'deleted'
}

/** What an installer needs to get the build. Null when there is nothing that could be installed. */
export const manifestOf = ({
  buildInfoBasicStatusPair: plain,
  smartBuildManifest: smart,
}: DestinationBuild) => plain?.basic ?? (smart?.status_string === 'BUILD_READY' ? smart : null)

export const sizeOf = (build: DestinationBuild): number =>
  build.buildInfoBasicStatusPair?.basic?.appSize ?? build.smartBuildManifest?.size ?? 0
