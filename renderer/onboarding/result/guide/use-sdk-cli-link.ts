import { fetchDownloadableSdkData } from '../../../../shared/api/release-feeds/operations.ts'
import { fetchState, retried, useAnswer } from '../../../foundation/backend/backend.ts'

const useSdkFeed = fetchState(retried(fetchDownloadableSdkData))

/** The download address of the maker's tool; empty until it is known, or if it cannot be read. */
export function useSDKCLILink() {
  const { data, isFetching } = useAnswer(useSdkFeed(), {})
  return { sdkCLILink: data?.sdk.latest.files?.[0]?.url ?? '', isFetchingDownloadableSdkData: isFetching }
}
