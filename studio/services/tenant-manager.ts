/** The studio as a customer of the maker: status, usage, metrics, configuration, feature flags and onboarding. */
import {
  NewChannelMetricCodec,
  OnboardingState,
  TenantUsageCodec,
  UserFeatureFlagCodec,
} from '../../shared/api/tenant-manager/records.ts'
import type {
  FeatureFlag,
  NewChannelMetric,
  OnboardingStateRecord,
  TenantConfigs,
  TenantStatus,
  TenantUsage,
  UserFeatureFlag,
} from '../../shared/api/tenant-manager/records.ts'
import { anyRecord, boolean, nameOf, oneOf, record, text } from '../../shared/core/codec.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, existing, onlyFor, openly, cutPage, defineService } from '../http/service.ts'
import type { Call, OpenCall } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

const tenant = '/tenantmanager/tenants/{namespace}'
const configs = '/tenantmanager/v2/tenants/{namespace}/configs'

const newTenant = () => ({
  status: {
    onboarding_state: 'ONBOARDING_FINISH' as TenantStatus['onboarding_state'],
    registration_options: [] as string[],
    /** From version 2025.3.0 on, new members are welcomed with a tour. */
    version: '2024.4.0',
  },
  config: {
    target_platforms: ['windows', 'linux', 'macos'],
    max_data_storage: 2 ** 40,
    max_data_transfer: 2 ** 40,
    data_limit_email_receivers: null,
    enable_inactive_account_flag: false,
    inactive_account_duration_in_days: 90,
    inactive_account_id_exclusions: [],
    allowed_symbol_servers: null,
  } as TenantConfigs['config'],
  featureFlags: {
    kelvo_ai_assistant: true,
    kelvo_hitch_reporter: true,
    kelvo_utrace: true,
    kelvo_custom_symbol_server: true,
  } as FeatureFlag,
  /** For members without flags of their own. */
  defaultUserFlags: undefined as UserFeatureFlag | undefined,
  /** By user id. */
  userFlags: new Map<string, UserFeatureFlag>(),
  usages: [] as TenantUsage[],
  metrics: [] as NewChannelMetric[],
  /** Newest first. */
  onboardingStates: [] as OnboardingStateRecord[],
  /** Members who are new to the hub. */
  newcomers: new Set<string>(),
})

const tenantsOf = perWorld(() => new Map<string, ReturnType<typeof newTenant>>())

/** The data of one studio. Tests and the sample studio may change the returned object. */
export function tenantOf(world: World, namespace = world.namespace): ReturnType<typeof newTenant> {
  const tenants = tenantsOf(world)
  const tenant = tenants.get(namespace) ?? newTenant()
  tenants.set(namespace, tenant)
  return tenant
}

const tenantIn = ({ world, path }: OpenCall<'namespace'>) => tenantOf(world, path.namespace)

const ApplicationCodec = oneOf('web', 'hub')

type OnboardingStep = Pick<OnboardingStateRecord, 'user_id' | 'namespace' | 'state_name'>

/** Records that the member has completed a step of the onboarding. */
export function addOnboardingStep(
  world: World,
  step: OnboardingStep & Partial<OnboardingStateRecord>,
): OnboardingStateRecord {
  const state = { application: 'hub' as const, is_skipped: false, created_at: world.time(), ...step }
  tenantOf(world, step.namespace).onboardingStates.unshift(state)
  return state
}

export const tenantManager = defineService('tenant-manager', {
  [`GET ${tenant}/status`]: (call) => ({ ...tenantIn(call).status, namespace: call.path.namespace }),
  [`PATCH ${tenant}/status`]: (call) => {
    const { onboarding_state } = bodyOf(
      call,
      record({ onboarding_state: nameOf(OnboardingState), skipped: boolean }),
    )
    tenantIn(call).status.onboarding_state = onboarding_state
  },

  [`POST ${tenant}/usages`]: (call) => {
    tenantIn(call).usages.push(bodyOf(call, TenantUsageCodec))
    return reply(201)
  },
  // If there is a query, the hub adds a slash to the path.
  [`GET ${tenant}/usages/summary`]: usageSummary,
  [`GET ${tenant}/usages/summary/`]: usageSummary,
  [`GET ${tenant}/usages/storage`]: storageInUse,
  [`GET ${tenant}/usages/storage/`]: storageInUse,

  [`POST ${tenant}/metrics`]: (call) => {
    tenantIn(call).metrics.push(bodyOf(call, NewChannelMetricCodec))
  },
  [`GET ${tenant}/metrics/channels/{channelId}`]: (call) => metricsOf(call, call.path.channelId),

  [`GET ${configs}`]: (call) => ({
    namespace: call.path.namespace,
    config: tenantIn(call).config,
  }),
  [`POST ${configs}`]: onlyFor(['admin'], (call) => {
    Object.assign(tenantIn(call).config, bodyOf(call, record({ config: anyRecord })).config)
  }),

  [`GET ${tenant}/feature-flags`]: openly((call) => {
    const { featureFlags, defaultUserFlags, userFlags } = tenantIn(call)
    // Requests without a token get the default flags.
    const own = userFlags.get(call.member?.userId ?? '')
    return {
      namespace: call.path.namespace,
      feature_flag: featureFlags,
      user_feature_flag: own ? { ...defaultUserFlags, ...own } : defaultUserFlags,
    }
  }),
  [`POST ${tenant}/user-feature-flags`]: (call) => {
    tenantIn(call).userFlags.set(call.member.userId, bodyOf(call, UserFeatureFlagCodec))
  },

  [`GET ${tenant}/onboarding-states`]: (call) => ({
    data: statesOf(call),
    is_onboarding_user: tenantIn(call).newcomers.has(call.member.userId),
  }),
  [`GET ${tenant}/onboarding-states/latest`]: (call) => existing(statesOf(call)[0], 'onboarding state'),
  [`POST ${tenant}/onboarding-states`]: (call) =>
    addOnboardingStep(call.world, {
      ...bodyOf(call, record({ application: ApplicationCodec, state_name: text, is_skipped: boolean })),
      user_id: call.member.userId,
      namespace: call.path.namespace,
    }),

  'POST /tenantmanager/tenants/verify-registration': openly((call) => {
    bodyOf(call, record({ email: text, namespace: text, full_name: text }))
  }),
  'POST /tenantmanager/tenants/registrations': openly((call) => {
    bodyOf(call, record({ registration_id: text }))
    return {
      email: 'new.studio@example.com',
      first_name: 'New',
      last_name: 'Studio',
      game_name: 'First game',
      namespace: 'newstudio',
      product_type: ['build_distribution'],
      wait_days: 0,
    }
  }),
  'GET /tenantmanager/tos': openly(() => ({ content: 'These are the terms of the sample studio.' })),
})

function usageSummary(call: Call<'namespace'>) {
  const { usages } = tenantIn(call)
  const sizes = ['build_upload_size', 'download_size', 'build_download_size'].map((name) => {
    const values = usages.filter(({ metric_name }) => metric_name === name)
    const total = values.reduce((sum, { value }) => sum + Number(value), 0)
    return { metric_name: name, total_size: String(total) }
  })
  return cutPage(call, sizes)
}

function storageInUse({ world, path, query }: Call<'namespace'>) {
  const contents = [...world.contents.values()].filter(
    ({ gameId }) => !query['gameId'] || gameId === query['gameId'],
  )
  const files = contents.flatMap((content) => content.files)
  return {
    namespace: path.namespace,
    game_id: query['gameId'] ?? null,
    used_storage_bytes: files.reduce((sum, { content }) => sum + content.bytes, 0),
  }
}

const statesOf = (call: Call<'namespace'>) =>
  tenantIn(call).onboardingStates.filter(
    (state) => state.user_id === call.member.userId && state.application === call.query['application'],
  )

function metricsOf(call: Call<'namespace'>, channelId: string) {
  const { world } = call
  const { metrics } = tenantIn(call)
  const ofChannel = metrics.filter(({ attributes }) => attributes.channel_id === channelId)
  const downloads = ofChannel.filter(({ metric_name }) => metric_name === 'user_build_download_time')
  const plays = ofChannel.filter(({ metric_name }) => metric_name === 'user_play_time')
  const players = [...new Set(plays.map(({ attributes }) => attributes.user_id))]
  return {
    download_count: downloads.length,
    avg_download_time: asTime(totalSeconds(downloads) / Math.max(1, downloads.length)),
    ...favourite(world, downloads, 'downloaded'),
    play_count: plays.length,
    avg_play_time: asTime(totalSeconds(plays) / Math.max(1, plays.length)),
    total_play_time: asTime(totalSeconds(plays)),
    ...favourite(world, plays, 'played'),
    user_play_time: players.map((userId) => {
      const member = world.members.find((other) => other.userId === userId)
      return {
        user_id: userId,
        email_address: member?.emailAddress ?? '',
        display_name: member?.displayName ?? '',
        total_play_time: asTime(
          totalSeconds(plays.filter(({ attributes }) => attributes.user_id === userId)),
        ),
      }
    }),
  }
}

function favourite(world: World, metrics: readonly NewChannelMetric[], use: 'downloaded' | 'played') {
  const counts = new Map<string, number>()
  for (const { attributes } of metrics) {
    counts.set(attributes.build_id, (counts.get(attributes.build_id) ?? 0) + 1)
  }
  const [buildId = '', count = 0] = [...counts].sort(([, a], [, b]) => b - a)[0] ?? []
  const name = world.builds.find(({ id }) => id === buildId)?.build_name ?? ''
  return { [`most_${use}_build_name`]: name, [`most_${use}_build_count`]: count }
}

function totalSeconds(metrics: readonly NewChannelMetric[]): number {
  const seconds = metrics.map(({ value }) => {
    const [, h = 0, m = 0, s = 0] = /^(?:(\d+)h)?(?:(\d+)m)?(?:([\d.]+)s)?$/.exec(value) ?? []
    return Number(h) * 3600 + Number(m) * 60 + Number(s)
  })
  return seconds.reduce((sum, value) => sum + value, 0)
}

const asTime = (seconds: number) =>
  `${Math.floor(seconds / 3600)}h${Math.floor(seconds / 60) % 60}m${Math.floor(seconds) % 60}s`
