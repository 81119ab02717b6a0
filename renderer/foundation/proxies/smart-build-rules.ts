import { memoize } from '../../../shared/core/cache.ts'
import type { SmartBuildState } from '../../../shared/installers/smart-build-channels.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'

export function canExecute({
  control,
  state,
}: {
  control: SmartBuildControlBinding
  state: SmartBuildState | null | undefined
}): boolean {
  if (!state) return false
  const isBusy = state.downloading || state.staging || state.verify || state.repair || state.isRunning
  return !isBusy && control.staged && !control.broken
}

export const isRunning = memoize((state: SmartBuildState) => state.isRunning)
