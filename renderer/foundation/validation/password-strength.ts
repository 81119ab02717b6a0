import { useSyncExternalStore } from 'react'
import { reportTo } from '../logging/page-logger.ts'

/** The lowest score of a strong password. */
export const STRONG_ENOUGH = 3

let estimate: ((password: string) => number) | null = null
let loading: Promise<void> | null = null

async function load(): Promise<void> {
  try {
    estimate = (await import('./password-estimator.ts')).estimate
  } catch (error) {
    loading = null
    throw error
  }
}

export const loadPasswordEstimator = (): Promise<void> => (loading ??= load())

/** From 0 (weakest) to 4. Every password counts as weak until the estimator has loaded. */
export const estimatePasswordStrength = (password: string): number => estimate?.(password) ?? 0

function loadAndTell(onLoaded: () => void) {
  loadPasswordEstimator().then(onLoaded, reportTo('[validation] / passwordStrength'))
  return () => {}
}

/** For components that rate passwords: loads the estimator, and renders them again once it is ready. */
export const usePasswordEstimator = (): boolean => useSyncExternalStore(loadAndTell, () => estimate !== null)
