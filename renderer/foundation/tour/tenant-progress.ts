import type { OnboardingState, TenantStatus } from '../../../shared/api/tenant-manager/records.ts'
import { isLeft, left } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import type { OfNamespace } from '../backend/backend.ts'
import { LoadingBase, withImperativeLoading } from '../hooks/hooks.ts'
import { fetchTenantStatusWithRetry, updateTenantStatusWithRetry } from '../proxies/proxies.ts'
import { fetchShareableChannelId } from './first-channel.ts'

/**
 * How far a studio has come with its setup, as the backend reports it. Nothing is read at the page's start: a screen
 * that needs the status calls `fetchTenantStatus` first.
 */
export function makeTenantProgress(studio: OfNamespace, onChange: () => void) {
  const lock = LoadingBase.make()
  let status: Result<ExtendedFetchErrors, TenantStatus> | null = null
  let updateError: ExtendedFetchErrors | null = null
  /** Looked up only while the studio is uploading its first build. */
  let shareableChannelId: string | null = null
  /** Set by the first successful read, and never changed after that. */
  let isHeaderShown: boolean | null = null

  /** Returns null without running the task while another one is running. */
  const oneAtATime = (task: () => Promise<void>) => withImperativeLoading(lock, task, onChange)

  async function findShareableChannel(): Promise<ExtendedFetchErrors | null> {
    const found = await fetchShareableChannelId(studio)
    shareableChannelId = isLeft(found) ? null : found.right
    return isLeft(found) ? found.left : null
  }
  async function readStatus(): Promise<void> {
    const reply = await fetchTenantStatusWithRetry(studio)
    const state = isLeft(reply) ? null : reply.right.onboarding_state
    const isWanted = state === 'BUILD_UPLOADING' && !shareableChannelId
    const failure = isWanted ? await findShareableChannel() : null
    status = failure ? left(failure) : reply
    if (!isLeft(status)) isHeaderShown ??= state !== 'HEADER_DISMISSED'
  }

  return {
    isInitialized: () => status !== null,
    isLoading: () => lock.isLoading,
    getFetchError: () => (status && isLeft(status) ? status.left : null),
    getUpdateError: () => updateError,
    determineMainPageToBeShown(): 'LOADING' | 'ERROR' | 'ONBOARDING' | 'MAIN_PROPER' | null {
      if (status && !isLeft(status)) {
        const { onboarding_state } = status.right
        const isOver = onboarding_state === 'ONBOARDING_FINISH' || onboarding_state === 'HEADER_DISMISSED'
        return isOver ? 'MAIN_PROPER' : 'ONBOARDING'
      }
      if (lock.isLoading) return 'LOADING'
      return status ? 'ERROR' : null
    },
    fetchTenantStatus: () => oneAtATime(readStatus),
    updateOnboardingState: (state: OnboardingState, skipped = false) =>
      oneAtATime(async () => {
        const updated = await updateTenantStatusWithRetry({ ...studio, state, skipped })
        updateError = isLeft(updated) ? updated.left : null
        if (!updateError) await readStatus()
      }),
    getHeaderAndDismissBackendHeader: () => isHeaderShown,
    dismissHeader(): void {
      isHeaderShown = false
      onChange()
    },
    getShareableChannelId: () => shareableChannelId,
    setShareableChannelId: (channelId: string | null) => void (shareableChannelId = channelId),
  }
}
