/*
 * Checks the tenant-manager calls against a simulated studio, then two codecs on their own. The
 * setup first puts one usage report, one play time and one onboarding step into the tenant, and
 * the expected replies are worked out from these. A case gives the arguments in `with` and the
 * expected request in `asks`, `body` and `headers`; `reply` lists just the fields of interest.
 * `mayLack` and `mayBeNull` name fields that the codecs allow to be absent or null.
 */
import { expect, test } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { OnboardingStateCodec, TenantFeatureFlagsCodec } from './records.ts'
import type { NewChannelMetric, TenantUsage } from './records.ts'

checkOperations('tenant-manager', operations, ({ world }) => {
  const { namespace } = world
  const ada = world.members[0]!
  // The content 'MZ' is two bytes long, which is where `used_storage_bytes: 2` comes from. The
  // name 'Friday' returns as `most_played_build_name`.
  const build = world.game('Comet').build({ name: 'Friday', files: { 'Comet.exe': 'MZ' } })
  const tenant = tenantOf(world)
  // The only usage in the tenant, so the summary has '2048' in the row for 'download_size' and '0'
  // in the rows before and after it. It also serves as the body of `updateTenantUsage`.
  const usage: TenantUsage = {
    game_id: build.content.gameId,
    build_id: build.id,
    metric_name: 'download_size',
    resource_name: 'desktop_app',
    value: '2048',
    is_success: true,
  }
  // One play and no download in channel 'c1' lead to `play_count: 1`, `download_count: 0` and a
  // total equal to this single value. The channel id must match the one in the
  // `fetchChannelMetricsById` case.
  const play: NewChannelMetric = {
    metric_name: 'user_play_time',
    value: '1h2m5s',
    attributes: { game_id: usage.game_id, build_id: build.id, channel_id: 'c1', user_id: ada.userId },
  }
  // Holds only the fields that the replies are compared on; the member, namespace and time are
  // added when it is stored. `as const` keeps 'hub' from widening to `string`, which `application`
  // would not accept.
  const state = { state_name: 'TOUR_START', is_skipped: false, application: 'hub' as const }
  tenant.usages.push(usage)
  tenant.metrics.push(play)
  tenant.onboardingStates.push({ ...state, user_id: ada.userId, namespace, created_at: '' })

  const TENANTS = '/tenantmanager/tenants'
  const TENANT = `${TENANTS}/${namespace}`
  const CONFIGS = `/tenantmanager/v2/tenants/${namespace}/configs`
  const registration = {
    namespace,
    email: 'ada@a.example',
    game_name: 'Comet',
    is_build_dist: true,
    is_build_health: false,
    is_playtest: false,
    full_name: 'Ada',
    from: 'hub',
  }
  // A key may hold one case or a list of them. The usage summary needs two: without a filter the
  // path ends in `summary`, and with `gameId` the slash stays, as in `summary/?gameId=g1`.
  return {
    fetchTenantStatus: {
      with: { namespace },
      asks: `GET ${TENANT}/status`,
      reply: { onboarding_state: 'ONBOARDING_FINISH' },
    },
    postTenantStatus: {
      with: { namespace, state: 'BUILD_SHARED' },
      asks: `PATCH ${TENANT}/status`,
      body: { onboarding_state: 'BUILD_SHARED', skipped: false },
      // Reads the tenant itself, because the reply of this call says nothing about whether the
      // state was saved.
      after: () => expect(tenant.status.onboarding_state).toBe('BUILD_SHARED'),
    },
    updateTenantUsage: {
      with: { namespace, tenantData: usage },
      asks: `POST ${TENANT}/usages`,
      body: usage,
      reply: { status: 201 },
    },
    fetchTenantUsageMetrics: [
      {
        with: { namespace },
        asks: `GET ${TENANT}/usages/summary`,
        reply: { data: [{ total_size: '0' }, { total_size: '2048' }, { total_size: '0' }] },
      },
      { with: { namespace, gameId: 'g1' }, asks: `GET ${TENANT}/usages/summary/?gameId=g1`, reply: {} },
    ],
    fetchTenantStorageUsage: {
      with: { namespace },
      asks: `GET ${TENANT}/usages/storage`,
      reply: { used_storage_bytes: 2, game_id: null },
    },
    fetchChannelMetricsById: {
      with: { namespace, channelId: 'c1' },
      asks: `GET ${TENANT}/metrics/channels/c1`,
      reply: {
        play_count: 1,
        total_play_time: '1h2m5s',
        most_played_build_name: 'Friday',
        download_count: 0,
        user_play_time: [{ display_name: 'Ada Brandt' }],
      },
      mayLack: ['most_downloaded_build_count', 'most_played_build_name', 'most_played_build_count'],
    },
    createChannelMetric: {
      with: { namespace, bodyParams: play },
      asks: `POST ${TENANT}/metrics`,
      body: play,
      // One entry comes from the setup and the other from the call, so exactly two equal ones are
      // expected.
      after: () => expect(tenant.metrics).toEqual([play, play]),
    },
    fetchTenantConfigs: {
      with: { namespace },
      asks: `GET ${CONFIGS}`,
      reply: { namespace },
      mayLack: ['allowed_symbol_servers'],
      mayBeNull: ['target_platforms', 'data_limit_email_receivers'],
    },
    addTenantConfigs: {
      with: { namespace, config: { target_platforms: null } },
      asks: `POST ${CONFIGS}`,
      body: { config: { target_platforms: null } },
      // A null setting has to be stored as null, and not ignored as if it had been left out.
      after: () => expect(tenant.config.target_platforms).toBeNull(),
    },
    fetchTenantFeatureFlags: {
      with: { namespace },
      asks: `GET ${TENANT}/feature-flags`,
      headers: 'JSON',
      ignoresCallerSignal: true,
      reply: { feature_flag: { kelvo_ai_assistant: true } },
      mayLack: ['kelvo_ai_assistant', 'kelvo_hitch_reporter', 'kelvo_user_insight'],
    },
    saveUserFeatureFlags: {
      with: { namespace, userFeatureFlag: { kelvo_user_insight: true } },
      asks: `POST ${TENANT}/user-feature-flags`,
      body: { kelvo_user_insight: true },
      // Neither the path nor the body names a user, yet the flags must end up under this member's
      // id.
      after: () => expect(tenant.userFlags.get(ada.userId)).toEqual({ kelvo_user_insight: true }),
    },
    fetchOnboardingStates: {
      with: { namespace, application: 'hub' },
      asks: `GET ${TENANT}/onboarding-states?application=hub`,
      ignoresCallerSignal: true,
      reply: { data: [state] },
      mayBeNull: ['data'],
    },
    fetchLatestOnboardingState: {
      with: { namespace, application: 'hub' },
      asks: `GET ${TENANT}/onboarding-states/latest?application=hub`,
      ignoresCallerSignal: true,
      reply: state,
    },
    addOnboardingStates: {
      with: { namespace, application: 'hub', stateName: 'TOUR_FINISH', isSkipped: true },
      asks: `POST ${TENANT}/onboarding-states`,
      body: { application: 'hub', state_name: 'TOUR_FINISH', is_skipped: true },
      reply: { user_id: ada.userId, state_name: 'TOUR_FINISH' },
    },
    registerUser: {
      with: registration,
      asks: `POST ${TENANTS}/verify-registration`,
      headers: 'JSON',
      body: registration,
    },
    verifyUser: {
      with: { registration_id: 'r1' },
      asks: `POST ${TENANTS}/registrations`,
      headers: 'JSON',
      body: { registration_id: 'r1' },
      reply: { wait_days: 0 },
    },
    fetchTermOfService: {
      with: {},
      asks: 'GET /tenantmanager/tos',
      headers: 'none',
      ignoresCallerSignal: true,
      reply: { content: expect.any(String) as string },
    },
  }
})

test('the user feature flags may be missing, but not null', () => {
  // An empty `feature_flag` is valid because each flag in it is optional.
  const flags = { feature_flag: {}, namespace: 'studio' }
  expect(TenantFeatureFlagsCodec.is(flags)).toBe(true)
  // `optional` accepts a missing key only; null would need `nullable` or `optionalOrNull`.
  expect(TenantFeatureFlagsCodec.is({ ...flags, user_feature_flag: null })).toBe(false)
  // The check reaches into the nested record, where a flag must be a boolean and not a text such
  // as 'yes'.
  expect(TenantFeatureFlagsCodec.is({ ...flags, feature_flag: { solsten: 'yes' } })).toBe(false)
})

test('onboarding steps exist only for the applications "web" and "hub"', () => {
  // Empty strings are valid texts, so `application`, the one field left out here, decides the
  // result of both checks.
  const step = { user_id: '', namespace: '', state_name: '', is_skipped: false, created_at: '' }
  expect(OnboardingStateCodec.is({ ...step, application: 'web' })).toBe(true)
  expect(OnboardingStateCodec.is({ ...step, application: 'phone' })).toBe(false)
})
