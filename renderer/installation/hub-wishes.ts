/**
 * Settings that apply to all cards. They are read once for the whole page, since a channel may have hundreds of cards.
 */
import { createContext, useMemo } from 'react'

import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { useAppSettings } from '../foundation/state/state.ts'
import { useHomeFeatureFlags } from '../page-shell/data/tenant.ts'
import type { CardKnown } from './face/card-known.ts'

export type HubWishes = Pick<
  CardKnown,
  'isGlobalAutoUpdate' | 'isLimitedDownloadSpeed' | 'featureFlag' | 'hasSeveralDevices'
>

export const HubWishesContext = createContext<HubWishes>({
  isGlobalAutoUpdate: false,
  isLimitedDownloadSpeed: false,
  featureFlag: {},
  hasSeveralDevices: false,
})

/** Combines the member's settings with the studio's feature flags. */
export function useHubWishes(): HubWishes {
  const settings = useAppSettings()
  const { studio: flags } = useHomeFeatureFlags()
  const hasSeveralDevices = useAppVars().vars.DIRECTIVE_ENABLE_FEATURE_MULTIPLE_DEVICE
  const isGlobalAutoUpdate = settings?.autoUpdateDownloadChannel ?? false
  const speed = settings?.speedSetting
  const isLimitedDownloadSpeed = speed?.type === 'set' && speed.limitFromInput > 0
  const hasOtherPrices = flags.kelvo_smartbuild_new_pricing === true
  const hasTestAccounts = flags.kelvo_play_and_login_with_tx_account === true
  return useMemo(
    () => ({
      isGlobalAutoUpdate,
      isLimitedDownloadSpeed,
      hasSeveralDevices,
      featureFlag: {
        kelvo_smartbuild_new_pricing: hasOtherPrices,
        kelvo_play_and_login_with_tx_account: hasTestAccounts,
      },
    }),
    [isGlobalAutoUpdate, isLimitedDownloadSpeed, hasSeveralDevices, hasOtherPrices, hasTestAccounts],
  )
}
