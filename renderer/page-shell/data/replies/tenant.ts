/** The studio's settings, for the screens that change them. Other screens use the shared queries of `../tenant.ts`. */
import { useCallback, useRef, useState } from 'react'

import { fetchGameConfig } from '../../../../shared/api/config/operations.ts'
import {
  addTenantConfigs,
  fetchTenantConfigs,
  fetchTenantFeatureFlags,
} from '../../../../shared/api/tenant-manager/operations.ts'
import { FeatureFlagCodec, UserFeatureFlagCodec } from '../../../../shared/api/tenant-manager/records.ts'
import type { TenantConfigs } from '../../../../shared/api/tenant-manager/records.ts'
import { nullable } from '../../../../shared/core/codec.ts'
import { isRight } from '../../../../shared/core/result.ts'
import { cachedQuery, fetchState, retried, withoutMember } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { useAPIAsyncParamContext } from '../../../foundation/bridge/api-async-param.tsx'
import { keptHere } from '../../../foundation/hooks/hooks.ts'
import { FEATURE_FLAG_KEY, USER_FEATURE_FLAG_KEY } from '../../../foundation/vocabulary/constants.ts'
import { screenErrors } from './screen-errors.ts'

type Config = Partial<TenantConfigs['config']>

const useConfigRecord = fetchState(retried(fetchTenantConfigs), screenErrors)

/** The studio's configuration. `addConfigs` changes some of its fields, which `data` shows at once. */
export function useTenantConfigs(given: Partial<Caller> = {}) {
  const own = useAPIAsyncParamContext()
  // The caller's own value wins. The context is read in any case, because React needs the same
  // hooks in every render.
  const apiAsyncParam = given.apiAsyncParam ?? own
  const { data, fetchData: fetchRecord, ...state } = useConfigRecord(given)
  // Fields saved since the last fetch. They are laid over the fetched record below, so saving
  // needs no second fetch.
  const [changes, setChanges] = useState<Config>({})
  const [isAddingConfig, setIsAddingConfig] = useState(false)
  // A ref changes at once, while the state above changes only with the next render. Two calls
  // within one render would both see the old state.
  const isBusy = useRef(false)

  const fetchData: typeof fetchRecord = useCallback(
    (params, asking) => {
      // Otherwise the earlier changes would cover newer values of the same fields in the record
      // being fetched.
      setChanges({})
      return fetchRecord(params, asking)
    },
    [fetchRecord],
  )
  const addConfigs = useCallback(
    async (change: { namespace: string; config: Config }) => {
      // A call during another one sends nothing and returns null instead of a result, so callers
      // have to expect both.
      if (isBusy.current) return null
      isBusy.current = true
      setIsAddingConfig(true)
      const result = await retried(addTenantConfigs)({ ...change, apiAsyncParam })
      isBusy.current = false
      setIsAddingConfig(false)
      // Adds to earlier changes instead of replacing them: saving one field and then another keeps
      // both. After a failure, `data` stays as it was.
      if (isRight(result)) setChanges((earlier) => ({ ...earlier, ...change.config }))
      return result
    },
    [apiAsyncParam],
  )
  // The saved changes come last and win over the fetched fields. While there is no record, the
  // changes aren't shown either.
  const changed = data && { ...data, config: { ...data.config, ...changes } }
  return { ...state, data: changed, fetchData, addConfigs, isAddingConfig }
}

const useFlagRecord = fetchState(withoutMember(fetchTenantFeatureFlags), screenErrors)

/**
 * Null is allowed as a stored value, because a reply without the member's own flags is stored as
 * null.
 */
const keptFlags = keptHere(FEATURE_FLAG_KEY, nullable(FeatureFlagCodec), null)
const keptUserFlags = keptHere(USER_FEATURE_FLAG_KEY, nullable(UserFeatureFlagCodec), null)
const readKept = () => ({ data: keptFlags.get(), userFeatureFlag: keptUserFlags.get() })

/** Starts with the feature flags that this machine has stored. */
export function useTenantFeatureFlags(given: Partial<Caller> = {}) {
  const { fetchData: fetchFlags, isFetching, error } = useFlagRecord(given)
  // `readKept` is passed without calling it, so React reads the stored flags for the first render
  // only.
  const [flags, setFlags] = useState(readKept)

  const fetchData = useCallback(
    (params: { namespace: string }, asking: Parameters<typeof fetchFlags>[1] = {}) =>
      fetchFlags(params, {
        ...asking,
        // Stands after `...asking` and so replaces the caller's `onSuccess`, which is called at
        // the end, when the new flags are already stored.
        onSuccess(answer) {
          // A missing value becomes null and overwrites the stored one, so flags from an earlier
          // reply don't remain.
          const userFeatureFlag = answer.user_feature_flag ?? null
          setFlags({ data: answer.feature_flag, userFeatureFlag })
          keptFlags.set(answer.feature_flag)
          keptUserFlags.set(userFeatureFlag)
          asking.onSuccess?.(answer)
        },
      }),
    [fetchFlags],
  )
  // Only `data` is hidden during a request; `userFeatureFlag` keeps its last value. If the request
  // fails, the earlier flags appear again.
  return { ...flags, data: isFetching ? null : flags.data, isFetching, error, fetchData }
}

/** The first part of the query key that all components share for a game's configuration. */
export const GAME_CONFIG_QUERY_KEY = 'gameConfig'

const useConfigOrNull = cachedQuery(GAME_CONFIG_QUERY_KEY, retried(fetchGameConfig), { failsWith: 'null' })

/** Returns null if the configuration can't be loaded. */
export const useQueryGameConfig = ({ enabled = true, ...game }: Parameters<typeof useConfigOrNull>[0]) =>
  useConfigOrNull({ ...game, enabled: enabled && Boolean(game.namespace && game.gameId) })
