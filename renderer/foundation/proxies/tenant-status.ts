/** How far a studio has come with its setup. The backend keeps it. */
import { fetchTenantStatus, postTenantStatus } from '../../../shared/api/tenant-manager/operations.ts'
import type { OnboardingState } from '../../../shared/api/tenant-manager/records.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'

interface TenantStatusRequest {
  apiAsyncParam: APIAsyncParam
  namespace: string
}

export const fetchTenantStatusWithRetry = ({ apiAsyncParam, namespace }: TenantStatusRequest) =>
  APIParamCall.callWithRetry(apiAsyncParam, fetchTenantStatus, { namespace })

export const updateTenantStatusWithRetry = ({
  apiAsyncParam,
  ...status
}: TenantStatusRequest & { state: OnboardingState; skipped?: boolean }) =>
  APIParamCall.callWithRetry(apiAsyncParam, postTenantStatus, status)
