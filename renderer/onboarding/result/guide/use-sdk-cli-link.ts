import { fetchDownloadableSdkData } from '../../../../shared/api/release-feeds/operations.ts'
import { fetchState, retried, useAnswer } from '../../../foundation/backend/backend.ts'

const useSdkFeed = fetchState(retried(fetchDownloadableSdkData))

/** Where the maker's tool can be had; empty until that is known, and when nobody tells. */
export function useSDKCLILink() {
  const { data, isFetching } = useAnswer(useSdkFeed(), {})
  return { sdkCLILink: data?.sdk.latest.files?.[0]?.url ?? '', isFetchingDownloadableSdkData: isFetching }
}
