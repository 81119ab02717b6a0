/** The member's settings. They are stored as one JSON text in the named state "setting". */
import {
  boolean,
  decodeJson,
  list,
  literal,
  nameOf,
  nullable,
  number,
  oneOf,
  optional,
  record,
  text,
  union,
} from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'

export const SETTING_STATE_KEY = 'setting'

export const BANDWIDTH_LIMIT_NOT_SET = 'not_set'
export const BANDWIDTH_LIMIT_SET_VALUE = 'set'

/** In KB/s. Speeds use steps of 1000, unlike sizes. */
export const LimitUnitValues = { 'KB/s': 1, 'MB/s': 1000, 'GB/s': 1_000_000 } as const

export const MaximumSelectOptions = Enum('maximum-size', 'no-maximum-size')

/** The names look swapped but are right: "US" shows the day first, "UK" the month first. */
export const SettingDateFormat = Enum('US', 'UK')

export const BandwidthSettingCodec = union(
  record({ type: literal(BANDWIDTH_LIMIT_NOT_SET) }),
  record({
    type: literal(BANDWIDTH_LIMIT_SET_VALUE),
    limitFromInput: number,
    limitUnit: oneOf('KB/s', 'MB/s', 'GB/s'),
    computedLimitValueInKB: number,
  }),
)
export type BandwidthSetting = TypeOf<typeof BandwidthSettingCodec>

export const PurgeSettingCodec = record({
  selectedOption: nameOf(MaximumSelectOptions),
  maximumSize: nullable(number),
  scheduleTime: record({ hour: text, minute: text, period: optional(text) }),
})
export type PurgeSetting = TypeOf<typeof PurgeSettingCodec>

export const McpServerSettingCodec = record(
  {
    id: text,
    name: text,
    transportType: oneOf('stdio', 'http'),
    isEnabled: boolean,
    command: optional(text),
    arguments: optional(text),
    serverUrl: optional(text),
    envVars: optional(text),
    cwd: optional(text),
    headers: optional(list(record({ key: text, value: text }))),
    /**
     * The member who added the server. It may contain that member's secrets. Missing for servers that an older hub has
     * saved.
     */
    userId: optional(text),
  },
  'McpServerSetting',
)
export type McpServerSetting = TypeOf<typeof McpServerSettingCodec>

/** Servers without `userId` belong to every member. */
export const isServerOf =
  (userId: string) =>
  (server: McpServerSetting): boolean =>
    server.userId === undefined || server.userId === userId

export const AppSettingCodec = record(
  {
    autoUpdateDownloadChannel: boolean,
    autoUpdateDownloadAllGames: boolean,
    autoUpdateDownloadWhilePlaying: boolean,
    autoStartNimbrelOnWinStart: boolean,
    cardSize: oneOf('full', 'mini'),
    speedSetting: nullable(BandwidthSettingCodec),
    smartBuildSchedulePurgeManagement: PurgeSettingCodec,
    preferredDateFormat: optional(nameOf(SettingDateFormat)),
    autoRedeployPlaystation: optional(boolean),
    deleteEntireFolderOnUninstall: optional(boolean),
    enableHubAutoUpdate: optional(boolean),
    smartBuildDownloadPriority: optional(oneOf('low', 'medium', 'high')),
    isDefaultDownloadDirUpdated: optional(boolean),
    mcpServers: optional(list(McpServerSettingCodec)),
  },
  'AppSetting',
)
export type StoredAppSetting = TypeOf<typeof AppSettingCodec>
export type AppSetting = Required<StoredAppSetting>

export const DEFAULT_APP_SETTING: AppSetting = {
  autoUpdateDownloadChannel: true,
  autoUpdateDownloadAllGames: true,
  autoUpdateDownloadWhilePlaying: false,
  autoStartNimbrelOnWinStart: true,
  cardSize: 'full',
  speedSetting: { type: BANDWIDTH_LIMIT_NOT_SET },
  smartBuildSchedulePurgeManagement: {
    selectedOption: 'no-maximum-size',
    maximumSize: null,
    scheduleTime: { hour: '00', minute: '00', period: 'AM' },
  },
  preferredDateFormat: 'US',
  autoRedeployPlaystation: false,
  deleteEntireFolderOnUninstall: false,
  enableHubAutoUpdate: true,
  smartBuildDownloadPriority: 'high',
  isDefaultDownloadDirUpdated: false,
  mcpServers: [],
}

/** Returns the defaults if nothing is stored or if any field is invalid. */
export function readAppSetting(stored: string | null): AppSetting {
  const setting = stored === null ? null : decodeJson(AppSettingCodec, stored)
  return { ...DEFAULT_APP_SETTING, ...setting }
}
