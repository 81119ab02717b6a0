/** The records of the sample world, in the backend's own format. */
import type { BuildComplete, BuildStatus } from '../../shared/api/builds/records.ts'
import type { Channel as SentChannel, ChannelPlaytest } from '../../shared/api/channels/records.ts'
import type { CrashCallstack } from '../../shared/api/crash-events/records.ts'
import type { IssueStatus } from '../../shared/api/crash-issues/records.ts'
import type { ThirdPartyIssueStatus } from '../../shared/api/tickets/records.ts'
import type { User, UserGroupWithMember } from '../../shared/api/users/records.ts'
import type { GameVersion } from '../../shared/api/versions/records.ts'
import type { Content } from '../content/content.ts'

export type { BuildStatus, Platform } from '../../shared/api/builds/records.ts'
export type { Game, Organization } from '../../shared/api/games/records.ts'
export type { Track } from '../../shared/api/tracks/records.ts'
export type { Changelist } from '../../shared/api/versions/records.ts'

export interface Member extends User {
  /** The member's role ids in their own namespace. */
  roles: string[]
  userGroups: string[]
}

export interface Group extends UserGroupWithMember {
  namespace: string
}

type JoinedInWhenSent = 'builds' | 'total_builds' | 'total_sessions' | 'total_crashes' | 'last_crash_date'

export interface Version extends Omit<GameVersion, JoinedInWhenSent> {
  branch_name: string
}

export interface BuildRow extends BuildComplete {
  game_version_name: string
  build_status: string
  build_statuses: BuildStatus[]
  branch_name: string
  stream_ids: string[]
}

export type BuildUploadState = 'AVAILABLE' | 'NOT_FOUND' | 'UPLOADING' | 'UPLOAD_INCOMPLETE'

export interface BuildFile {
  /** Relative to the installation folder, with forward slashes. */
  path: string
  /** The file's name in the object store. */
  uuid: string
  content: Content
}

/** The data of a build in the two build services. */
export interface BuildContent {
  buildId: string
  gameId: string
  /** The build-info service's own id of the build. */
  infoId: string
  /** The key under which the build-info service keeps the full manifest. */
  displayVersion: string
  state: BuildUploadState
  files: BuildFile[]
  obsoleteFiles: string[]
  entryPoint: string
  launchArguments: string
  blockSize: number
  manifestForm: 1 | 2
  updatedAt: string
}

export interface PlaytestRow extends ChannelPlaytest {
  state: 'open' | 'upcoming' | 'in_progress' | 'completed'
}

export interface ChannelRow extends SentChannel {
  type: 'distribution' | 'playtest'
  member_count: number
  platforms: number[]
  playtest: PlaytestRow | null
  viewers: NonNullable<SentChannel['viewers']>
  groups: NonNullable<SentChannel['groups']>
}

/** One cause of crashes, with all its events. The crash services derive their different records from it. */
export interface Crash {
  issueId: string
  gameId: string
  message: string
  type: string
  callstack: CrashCallstack[]
  /** Newest first. */
  events: CrashEventRow[]
  status: IssueStatus
  ticket: LinkedTicketRow
  /** The build was given to players outside the studio. */
  isLive?: boolean
  /** The crash happened in an editor, not in a packaged build. */
  isEditor?: boolean
  /** The game has recorded the last seconds and the pressed keys. */
  hasVideo?: boolean
  /** The additional stacks of a Unity game. */
  unity?: { csharp: CrashCallstack[]; java: CrashCallstack[] }
  /** Additional information from the game. */
  facts?: Record<string, string>
  /** False if the game could not send any files. */
  hasFiles?: boolean
  /** The number of lines in the game's log. */
  logLines?: number
  /** Replaces the report about the player's machine. */
  hardwareReport?: string
}

export interface CrashEventRow {
  id: string
  userId: string
  computerName: string
  time: string
  seen: boolean
  comment: string
  buildId: string
  /** The playtest in which it happened. */
  playtestId?: string
  /** The play session, if the game has reported it. */
  sessionId?: string
}

/** The tracker's ticket for a crash or feedback. All texts are empty if there is none. */
export interface LinkedTicketRow {
  third_party_issue_id: string
  third_party_issue_key: string
  third_party_issue_url: string
  third_party_platform_name: string
  third_party_project_name: string
  third_party_issue_status: ThirdPartyIssueStatus
}
