/** Links members' accounts in the tracker, so that the hub can act for them. */
import type { LinkedAccount } from '../../../shared/api/linked-accounts/records.ts'
import { THIRD_PARTY_PLATFORM_ID } from '../../../shared/api/linked-accounts/records.ts'
import { buildSettings } from '../../../shared/build-settings.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { APIParamUnauthorized } from '../../../shared/request/api-param.ts'
import { combineURLPaths } from '../../../shared/text/urls.ts'
import { keptTextHere } from '../../foundation/hooks/hooks.ts'

/** Signing in to a studio's own tracker is not offered yet. */
export const HIDE_JIRA_SERVER_INTEGRATION = true

const { atlassian, jiraserver } = THIRD_PARTY_PLATFORM_ID

/** Prefers an account on the studio's own tracker to one in the cloud. */
export function getLinkedJiraAccount(accounts: readonly LinkedAccount[]): Result<null, LinkedAccount> {
  const find = (platform: string) => accounts.find(({ platformId }) => platformId === platform)
  const account = find(jiraserver) ?? find(atlassian)
  return account ? right(account) : left(null)
}

const SCOPES = ['read:jira-user', 'read:jira-work', 'write:jira-work', 'offline_access', 'read:me']

interface CloudLogin {
  clientId: string
  /** The tracker sends this back with its response. */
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

/** Leaves the page without an entry in the browser's history. */
export const requestJiraCloudLoginThenRedirectBack = (login: CloudLogin): void =>
  window.location.replace(jiraCloudLoginUrl(login))
export const requestJiraServerLoginThenRedirectBack = (login: ServerLogin): void =>
  window.location.replace(jiraServerLoginUrl(login))

const redirectPath = keptTextHere('jiraserver_callback_redirect_path', null)

/** Remembers where the member was before they sign in to a studio's own tracker, which doesn't send the path back. */
export const persistRedirectPath = (path: string): void => redirectPath.set(path)
export function loadRedirectPath(): Result<null, string> {
  const path = redirectPath.get()
  return path === null ? left(null) : right(path)
}
