/** Settings, usage and onboarding of a studio. A tenant is a studio's namespace. */
import {
  boolean,
  list,
  nameOf,
  nullable,
  number,
  oneOf,
  optional,
  optionalOrNull,
  record,
  text,
} from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/**
 * The stages of the studio as a whole. The steps of a single member are a different thing:
 * `OnboardingStateCodec` keeps those as free text, such as 'TOUR_START', which is not listed here.
 */
export const OnboardingState = Enum(
  'ONBOARDING_START',
  'GAME_CREATED',
  'BUILD_UPLOADING',
  'BUILD_SHARED',
  'ONBOARDING_FINISH',
  'HEADER_DISMISSED',
)
export type OnboardingState = NameOf<typeof OnboardingState>

export const TenantStatusCodec = record(
  {
    onboarding_state: nameOf(OnboardingState),
    registration_options: list(text),
    namespace: text,
    /** Such as "2025.3.0". */
    version: text,
  },
  'TenantStatus',
)
export type TenantStatus = TypeOf<typeof TenantStatusCodec>
/**
 * Built from the same `fields` object as `TenantStatusCodec`, so a field added there also appears
 * here; only the name differs.
 */
export const GetTenantStatusResponseCodec = record(TenantStatusCodec.fields, 'GetTenantStatusResponse')

/**
 * What a usage report can measure. The usage summary returns totals for just three of these, all
 * of them sizes.
 */
export const TenantUsageMetricsName = Enum(
  'compute_time',
  'download_size',
  'download_time',
  'upload_size',
  'build_upload_size',
  'build_download_size',
)
export const TenantUsageResourceName = Enum('crashdecoder', 'desktop_app', 'nimbrel_cli')

/**
 * `metric_name` decides how to read `value`: with 'download_size', '2048' means 2048 bytes, while
 * a time metric would carry something like '90s'. Sizes are therefore text here too, not numbers.
 */
export const TenantUsageCodec = record(
  {
    game_id: text,
    build_id: text,
    metric_name: nameOf(TenantUsageMetricsName),
    resource_name: nameOf(TenantUsageResourceName),
    /** A time in whole seconds, such as "90s", or a size in bytes. */
    value: text,
    is_success: boolean,
  },
  'TenantUsage',
)
export type TenantUsage = TypeOf<typeof TenantUsageCodec>

/**
 * `total_size` is text and must be converted before adding. A metric without any usage can still
 * have a row, with '0' as its total.
 */
export const GetTenantUsageMetricsResponseCodec = ResponseBodyWithPagination(
  list(
    record({
      metric_name: oneOf('build_upload_size', 'download_size', 'build_download_size'),
      total_size: text,
    }),
  ),
)

/**
 * Unlike the totals of the usage summary, the size is a number here. `game_id` is null when the
 * figure is for the whole studio and not for one game.
 */
export const GetTenantStorageUsageMetricsResponseCodec = record(
  { namespace: text, game_id: nullable(text), used_storage_bytes: number },
  'GetTenantStorageUsageMetricsResponse',
)

/**
 * Metrics reported for channels, all of them times. They are separate from
 * `TenantUsageMetricsName`, and the two lists share no name.
 */
export const TenantManagerMetricNames = Enum(
  'user_build_download_time',
  'user_play_time',
  'user_build_auto_update_time',
)

/**
 * The duration in `value` may combine units: '1h2m5s' is 3600 + 120 + 5 = 3725 seconds. Code that
 * reads it can't expect a plain count of seconds.
 */
export const NewChannelMetricCodec = record(
  {
    metric_name: nameOf(TenantManagerMetricNames),
    /** A duration such as "1h2m5s". */
    value: text,
    attributes: record({
      game_id: text,
      build_id: text,
      /** Missing for automatic updates, which belong to no channel. */
      channel_id: optional(text),
      user_id: text,
    }),
  },
  'NewChannelMetric',
)
export type NewChannelMetric = TypeOf<typeof NewChannelMetricCodec>

export const UserPlaytimeCodec = record(
  { user_id: text, email_address: text, display_name: text, total_play_time: text },
  'UserPlaytime',
)

/**
 * The last three fields may be missing, so check them before use. `most_downloaded_build_name` is
 * required, although the matching count is optional. The times are text, and `user_play_time` has
 * an entry per member.
 */
export const ChannelMetricCodec = record(
  {
    download_count: number,
    avg_download_time: text,
    most_downloaded_build_name: text,
    play_count: number,
    avg_play_time: text,
    total_play_time: text,
    user_play_time: list(UserPlaytimeCodec),
    most_downloaded_build_count: optional(number),
    most_played_build_name: optional(text),
    most_played_build_count: optional(number),
  },
  'ChannelMetric',
)
export type ChannelMetric = TypeOf<typeof ChannelMetricCodec>

/**
 * A `nullable` setting must be present but may be null, while `allowed_symbol_servers` may also be
 * missing. `addTenantConfigs` takes its argument type from `config`, so a setting added here can
 * be sent there as well.
 */
export const TenantConfigsCodec = record(
  {
    namespace: text,
    config: record({
      /** The platforms that the studio builds for. */
      target_platforms: nullable(list(text)),
      max_data_storage: number,
      max_data_transfer: number,
      data_limit_email_receivers: nullable(list(text)),
      enable_inactive_account_flag: boolean,
      inactive_account_duration_in_days: number,
      inactive_account_id_exclusions: list(text),
      allowed_symbol_servers: optionalOrNull(list(text)),
    }),
  },
  'TenantConfigs',
)
export type TenantConfigs = TypeOf<typeof TenantConfigsCodec>

/** A missing flag means off. */
export const FeatureFlagCodec = record(
  {
    kelvo_smartbuild_new_pricing: optional(boolean),
    kelvo_play_and_login_with_tx_account: optional(boolean),
    solsten: optional(boolean),
    kelvo_connect: optional(boolean),
    kelvo_custom_symbol_server: optional(boolean),
    kelvo_login_with_tx_account: optional(boolean),
    kelvo_matches: optional(boolean),
    kelvo_utrace: optional(boolean),
    kelvo_ai_assistant: optional(boolean),
    kelvo_hitch_reporter: optional(boolean),
  },
  'FeatureFlag',
)
export type FeatureFlag = TypeOf<typeof FeatureFlagCodec>

/**
 * The shape is both read with the tenant's flags and sent by `saveUserFeatureFlags`. Two of the
 * names also exist in `FeatureFlagCodec`; `kelvo_user_insight` exists only here.
 */
export const UserFeatureFlagCodec = record(
  {
    kelvo_ai_assistant: optional(boolean),
    kelvo_hitch_reporter: optional(boolean),
    kelvo_user_insight: optional(boolean),
  },
  'UserFeatureFlag',
)
export type UserFeatureFlag = TypeOf<typeof UserFeatureFlagCodec>

/**
 * `feature_flag` is required even when no flag is set, in which case it is an empty object. Only
 * the member's own flags may be left out.
 */
export const TenantFeatureFlagsCodec = record(
  { feature_flag: FeatureFlagCodec, namespace: text, user_feature_flag: optional(UserFeatureFlagCodec) },
  'TenantFeatureFlags',
)

/** A step that the member has reached in the onboarding of the hub or of the web console. */
export const OnboardingStateCodec = record(
  {
    user_id: text,
    namespace: text,
    application: oneOf('web', 'hub'),
    state_name: text,
    is_skipped: boolean,
    created_at: text,
  },
  'OnboardingState',
)
/**
 * Has the suffix because `OnboardingState` already names the stages of the studio.
 */
export type OnboardingStateRecord = TypeOf<typeof OnboardingStateCodec>

/**
 * `data` may be null as well as an empty list, so handle both before going through the steps.
 */
export const OnboardingStatesCodec = record(
  {
    data: nullable(list(OnboardingStateCodec)),
    /** Whether the backend still treats the member as a new one. */
    is_onboarding_user: boolean,
  },
  'OnboardingStates',
)
export type OnboardingStates = TypeOf<typeof OnboardingStatesCodec>

/**
 * The reply has the first and last name apart, whereas `NewRegistration` sends a single
 * `full_name`.
 */
export const RegistrationCodec = record(
  {
    email: text,
    first_name: text,
    game_name: text,
    last_name: text,
    namespace: text,
    product_type: list(text),
    wait_days: number,
  },
  'Registration',
)

export const TermOfServiceCodec = record({ content: text }, 'TermOfService')
