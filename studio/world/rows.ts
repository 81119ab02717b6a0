/** The records of the sample world, in the form in which the backend sends them. */
import type { IssueStatus } from '../../shared/api/crash-issues/records.ts'
import type { ThirdPartyIssueStatus } from '../../shared/api/tickets/records.ts'
import type { Content } from '../content/content.ts'

export interface Member {
  userId: string
  displayName: string
  emailAddress: string
  namespace: string
  /** Role ids in the home namespace. */
  roles: string[]
  userGroups: string[]
  authType: string
  bans: { ban: string; banId: string; endDate: string }[]
  country: string
  createdAt: string
  dateOfBirth: string
  defaultPassword: boolean
  deletionStatus: boolean
  emailVerified: boolean
  enabled: boolean
  lastDateOfBirthChangedTime: string
  lastEnabledChangedTime: string
  newEmailAddress: string
  oldEmailAddress: string
  permissions: { action: number; resource: string }[]
  phoneVerified: boolean
  lastActiveAt?: string
  isInactive?: boolean
}

export interface Group {
  id: string
  name: string
  description: string
  created_at: string
  member_count: number
  members: { user_id: string; display_name: string; email_address: string }[]
}

export interface Platform {
  id: number
  name: string
  architecture: string
  created_at: string
  deleted_at: string | null
}

export interface Organization {
  id: string
  name: string
  namespace: string
  created_at: string
  updated_at: string
  deleted_at: string | null
}

export interface Game {
  id: string
  name: string
  description: string
  organization: Organization
  organization_id: string
  external_game_id: string
  game_setup_id: string | null
  third_party_platform_name: string
  third_party_project_id: string
  third_party_project_name: string
  third_party_resolved_status: null
  third_party_active_status: null
  is_default: boolean
  created_at: string
  updated_at: string
  deleted_at: string | null
}

export interface Changelist {
  id: number
  author: string
  description: string
  game_version_id: string
  time: string
  created_at: string
  updated_at: string
  deleted_at: string | null
}

/** Builds and their number are joined in when a version is sent. */
export interface Version {
  id: string
  game_id: string
  version_string: string
  selected_profile_name: string
  branch_name: string
  changelist?: Changelist
  total_crashes: number
  total_sessions: number
  last_crash_date: string
  is_default: boolean
  created_at: string
  updated_at: string
  deleted_at: string | null
}

export interface Build {
  id: string
  build_name: string
  game_version_id: string
  game_version_name: string
  platform_name: string
  platform_id: number
  platform_architecture: string
  is_stable: string
  build_status: string
  build_statuses: BuildStatus[]
  is_active: boolean
  flag: number
  branch_name: string
  engine_name: string
  engine_version: string
  exe_size: number
  pdb_size: number
  total_sessions: number
  release_notes: string
  release_status: string
  stream_ids: string[]
  is_default: boolean
  created_at: string
  updated_at: string
}

export interface BuildStatus {
  id: string
  name: string
  cli_option: string
  colour: string
  is_default: boolean
}

export type BuildState = 'AVAILABLE' | 'NOT_FOUND' | 'UPLOADING' | 'UPLOAD_INCOMPLETE'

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
  state: BuildState
  files: BuildFile[]
  obsoleteFiles: string[]
  entryPoint: string
  launchArguments: string
  blockSize: number
  manifestForm: 1 | 2
  updatedAt: string
}

export interface Playtest {
  id: string
  state: 'open' | 'upcoming' | 'in_progress' | 'completed'
  upcoming_time: string | null
  start_time: string | null
  end_time: string | null
}

export interface Channel {
  id: string
  name: string
  description: string
  type: 'distribution' | 'playtest'
  game_id: string
  created_by: string
  member_count: number
  platforms: number[]
  public: boolean
  archived: boolean
  playtest: Playtest | null
  viewers: { channel_id: string; user_id: string }[]
  groups: { channel_id: string; group_id: string; member_count: number }[]
  disable_auto_deletion: boolean
  schedule_id: string | null
  external_share: boolean
  is_default: boolean
  created_at: string
  updated_at: string
  deleted_at: string | null
}

export interface Track {
  id: string
  name: string
  game_id: string
  channel_id: string
  platform_id: number
  launch_argument: string
  pre_script: string
  post_script: string
  /** The head build first. */
  builds: { build_id: string; track_id: string; time: string }[]
  is_default: boolean
  created_at: string
  updated_at: string
  deleted_at: string | null
}

/** One cause of crashes with all its events. The crash services make their several records of it. */
export interface Crash {
  issueId: string
  gameId: string
  buildId: string
  message: string
  type: string
  callstack: {
    function: string
    location: string
    line_number: number
    module: string
    is_ignored: boolean
  }[]
  events: CrashEvent[]
  status: IssueStatus
  ticket: LinkedTicket
  /** The playtest in which it happened. */
  playtestId?: string
  /** It comes from a build that players outside the studio have. */
  isLive?: boolean
}

export interface CrashEvent {
  id: string
  userId: string
  computerName: string
  time: string
  seen: boolean
  comment: string
}

/** The tracker's ticket for a crash or for feedback; empty texts without one. */
export interface LinkedTicket {
  third_party_issue_id: string
  third_party_issue_key: string
  third_party_issue_url: string
  third_party_platform_name: string
  third_party_project_name: string
  third_party_issue_status: ThirdPartyIssueStatus
}
