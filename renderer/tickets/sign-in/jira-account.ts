/** How members let the hub act for them in their tracker. */
import type { LinkedAccount } from '../../../shared/api/linked-accounts/records.ts'
import { THIRD_PARTY_PLATFORM_ID } from '../../../shared/api/linked-accounts/records.ts'
import { buildSettings } from '../../../shared/build-settings.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { APIParamUnauthorized } from '../../../shared/request/api-param.ts'
import { combineURLPaths } from '../../../shared/text/urls.ts'
import { keptTextHere } from '../../foundation/hooks/hooks.ts'

/** The sign-in to a tracker of the studio's own is not offered yet. */
export const HIDE_JIRA_SERVER_INTEGRATION = true

const { atlassian, jiraserver } = THIRD_PARTY_PLATFORM_ID

/** A tracker of the studio's own goes before the one in the cloud. */
export function getLinkedJiraAccount(accounts: readonly LinkedAccount[]): Result<null, LinkedAccount> {
  const find = (platform: string) => accounts.find(({ platformId }) => platformId === platform)
  const account = find(jiraserver) ?? find(atlassian)
  return account ? right(account) : left(null)
}

const SCOPES = ['read:jira-user', 'read:jira-work', 'write:jira-work', 'offline_access', 'read:me']

interface CloudLogin {
  clientId: string
  /** Comes back with the answer. */
  currentPathname?: string
}

export function jiraCloudLoginUrl({ clientId, currentPathname = '' }: CloudLogin): string {
  const { authorizeUrl, apiAudience } = buildSettings.jira
  const query = [
    `audience=${apiAudience}`,
    `client_id=${clientId}`,
    `scope=${SCOPES.join('%20')}`,
    `redirect_uri=${encodeURIComponent(`${window.location.origin}/jira-account`)}`,
    `state=${encodeURIComponent(currentPathname)}`,
    'response_type=code',
    'prompt=consent',
  ]
  return `${authorizeUrl}?${query.join('&')}`
}

interface ServerLogin {
  namespace: string
  apiParam: Pick<APIParamUnauthorized, 'urls'>
}

export const jiraServerLoginUrl = ({ namespace, apiParam }: ServerLogin): string =>
  combineURLPaths(
    apiParam.urls.baseUrl,
    `/iam/v3/oauth1/namespaces/${namespace}/platforms/${jiraserver}/authorize`,
  )

/** The page ends here, without an entry in its history. */
export const requestJiraCloudLoginThenRedirectBack = (login: CloudLogin): void =>
  window.location.replace(jiraCloudLoginUrl(login))
export const requestJiraServerLoginThenRedirectBack = (login: ServerLogin): void =>
  window.location.replace(jiraServerLoginUrl(login))

const redirectPath = keptTextHere('jiraserver_callback_redirect_path', null)

/** Where the member was before the sign-in to a tracker of the studio's own, which tells nothing of it. */
export const persistRedirectPath = (path: string): void => redirectPath.set(path)
export function loadRedirectPath(): Result<null, string> {
  const path = redirectPath.get()
  return path === null ? left(null) : right(path)
}
