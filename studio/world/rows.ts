/** The records of the sample world, in the form in which the backend sends them. */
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
  /** Role ids in the home namespace. */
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
  /** The name of the stored object. */
  uuid: string
  content: Content
}

/** What a build's upload left behind: what the two build services know of a build. */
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

/** One cause of crashes with all its events. The crash services make their several records of it. */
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
  /** It comes from a build that players outside the studio have. */
  isLive?: boolean
  /** It comes from an editor and not from a packaged build. */
  isEditor?: boolean
  /** The games' engine films the last seconds, and what the player pressed. */
  hasVideo?: boolean
  /** The stacks of a Unity game's scripts. */
  unity?: { csharp: CrashCallstack[]; java: CrashCallstack[] }
  /** What the game itself tells about it. */
  facts?: Record<string, string>
  /** False when the game could send nothing along. */
  hasFiles?: boolean
  /** How much the game has logged. */
  logLines?: number
  /** In place of the machine's own report. */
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
  /** The play session, where the game told it. */
  sessionId?: string
}

/** The tracker's ticket for a crash or for feedback; empty texts without one. */
export interface LinkedTicketRow {
  third_party_issue_id: string
  third_party_issue_key: string
  third_party_issue_url: string
  third_party_platform_name: string
  third_party_project_name: string
  third_party_issue_status: ThirdPartyIssueStatus
}
