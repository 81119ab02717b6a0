/*
 * Describes the backend calls for a studio's status, usage, channel metrics, settings, feature
 * flags, onboarding and registration. A declaration pairs a method and path with the codec of the
 * reply, and its options say how the other arguments become a body or a query. Arguments named in
 * braces fill the path. Field names go out as they are, except where a `body` function renames
 * them.
 */
import { anything } from '../../core/codec.ts'
import { bodyParams, operation, publicOperation, rest, unread } from '../operation/operation.ts'
import {
  ChannelMetricCodec,
  GetTenantStorageUsageMetricsResponseCodec,
  GetTenantUsageMetricsResponseCodec,
  OnboardingStateCodec,
  OnboardingStatesCodec,
  RegistrationCodec,
  TenantConfigsCodec,
  TenantFeatureFlagsCodec,
  TenantStatusCodec,
  TermOfServiceCodec,
} from './records.ts'
import type {
  NewChannelMetric,
  OnboardingState,
  TenantConfigs,
  TenantUsage,
  UserFeatureFlag,
} from './records.ts'

const TENANTS = 'tenantmanager/tenants'
/**
 * Without `as const` the type of this template would widen to `string`, and the types of the paths
 * built from it would no longer show `{namespace}`.
 */
const TENANT = `${TENANTS}/{namespace}` as const
const CONFIGS = 'tenantmanager/v2/tenants/{namespace}/configs'

export const fetchTenantStatus = operation(`GET ${TENANT}/status`, TenantStatusCodec)

/** Saves how far the studio's onboarding is. */
export const postTenantStatus = operation(`PATCH ${TENANT}/status`, anything, {
  // `skipped` is sent even when the caller leaves it out: { state: 'BUILD_SHARED' } becomes {
  // onboarding_state: 'BUILD_SHARED', skipped: false }.
  body: ({ state, skipped = false }: { state: OnboardingState; skipped?: boolean }) => ({
    onboarding_state: state,
    skipped,
  }),
})

/** Reports a transfer or a computation for the usage statistics. */
export const updateTenantUsage = operation(`POST ${TENANT}/usages`, unread, {
  body: ({ tenantData }: { tenantData: TenantUsage }) => tenantData,
})

/**
 * These names go into the query unchanged, so renaming a field changes the request: { gameId: 'g1'
 * } is sent as `?gameId=g1`.
 */
export interface UsageFilter {
  gameId?: string
  startTime?: string
  endTime?: string
}

// With an empty query, the request also drops the slash at the end.
export const fetchTenantUsageMetrics = operation(
  `GET ${TENANT}/usages/summary/`,
  GetTenantUsageMetricsResponseCodec,
  { query: rest<UsageFilter>(), emptyQuery: 'none' },
)
export const fetchTenantStorageUsage = operation(
  `GET ${TENANT}/usages/storage/`,
  GetTenantStorageUsageMetricsResponseCodec,
  { query: rest<UsageFilter>(), emptyQuery: 'none' },
)

export const fetchChannelMetricsById = operation(
  `GET ${TENANT}/metrics/channels/{channelId}`,
  ChannelMetricCodec,
)

/** Reports a download or play time for a channel's statistics. */
export const createChannelMetric = operation(`POST ${TENANT}/metrics`, anything, {
  body: bodyParams<NewChannelMetric>,
})

export const fetchTenantConfigs = operation(`GET ${CONFIGS}`, TenantConfigsCodec)

/** Changes the given settings of the studio. */
export const addTenantConfigs = operation(`POST ${CONFIGS}`, anything, {
  // The settings stay wrapped in `config`, and a null is sent as a value: { target_platforms: null
  // } becomes { config: { target_platforms: null } }.
  body: ({ config }: { config: Partial<TenantConfigs['config']> }) => ({ config }),
})

export const fetchTenantFeatureFlags = publicOperation(
  `GET ${TENANT}/feature-flags`,
  TenantFeatureFlagsCodec,
  { signal: 'none' },
)

export const saveUserFeatureFlags = operation(`POST ${TENANT}/user-feature-flags`, anything, {
  // The flags are the whole body here, without a wrapper like the one around the settings.
  body: ({ userFeatureFlag }: { userFeatureFlag: UserFeatureFlag }) => userFeatureFlag,
})

export type Application = 'web' | 'hub'

export const fetchOnboardingStates = operation(`GET ${TENANT}/onboarding-states`, OnboardingStatesCodec, {
  query: rest<{ application: Application }>(),
  signal: 'none',
})

/** Fails with 404 if no step has been recorded yet. */
export const fetchLatestOnboardingState = operation(
  `GET ${TENANT}/onboarding-states/latest`,
  OnboardingStateCodec,
  { query: rest<{ application: Application }>(), signal: 'none' },
)

export interface NewOnboardingState {
  application: Application
  stateName: string
  isSkipped: boolean
}

/**
 * The reply is the recorded step. The body needs the backend's names, so { stateName:
 * 'TOUR_FINISH', isSkipped: true } goes out as `state_name` and `is_skipped`.
 */
export const addOnboardingStates = operation(`POST ${TENANT}/onboarding-states`, OnboardingStateCodec, {
  body: ({ application, stateName, isSkipped }: NewOnboardingState) => ({
    application,
    state_name: stateName,
    is_skipped: isSkipped,
  }),
})

/**
 * The fields already have the backend's names because `rest` sends them as they are. The path has
 * no `{namespace}` to fill, so `namespace` stays in the body with the others.
 */
export interface NewRegistration {
  namespace: string
  email: string
  game_name: string
  is_build_dist: boolean
  is_build_health: boolean
  is_playtest: boolean
  full_name: string
  from: string
}

export const registerUser = publicOperation(`POST ${TENANTS}/verify-registration`, anything, {
  body: rest<NewRegistration>(),
})

export const verifyUser = publicOperation(`POST ${TENANTS}/registrations`, RegistrationCodec, {
  body: rest<{ registration_id: string }>(),
})

/**
 * Takes no arguments for the path, and is sent without the usual headers.
 */
export const fetchTermOfService = publicOperation('GET tenantmanager/tos', TermOfServiceCodec, {
  headers: 'none',
  signal: 'none',
})
