/*
 * Checks which linked account is chosen, how the sign-in addresses are built and how the path to
 * return to is kept. No request is sent: the functions are called directly and their results
 * compared.
 */
import { expect, test } from 'vitest'

import type { LinkedAccount } from '../../../shared/api/linked-accounts/records.ts'
import { left, right } from '../../../shared/core/result.ts'
import {
  getLinkedJiraAccount,
  jiraCloudLoginUrl,
  jiraServerLoginUrl,
  loadRedirectPath,
  persistRedirectPath,
} from './jira-account.ts'

test('an account on the studio’s own tracker is preferred to one in the cloud', () => {
  // The account without a platform comes first in each list, so taking the first entry would fail.
  const [none, cloud, own] = [
    {},
    { platformId: 'atlassian' },
    { platformId: 'jiraserver' },
  ] as LinkedAccount[]
  expect(getLinkedJiraAccount([none!, cloud!, own!])).toEqual(right(own))
  expect(getLinkedJiraAccount([none!, cloud!])).toEqual(right(cloud))
  expect(getLinkedJiraAccount([none!])).toEqual(left(null))
})

test('the sign-in returns the member to the page where they were', () => {
  // The path has its own '?' and '&'. Unencoded, its 'b' would become a separate parameter and
  // state would end at 'page=2'.
  const address = new URL(jiraCloudLoginUrl({ clientId: 'hub', currentPathname: '/crash?page=2&a=b' }))
  expect(Object.fromEntries(address.searchParams)).toMatchObject({
    client_id: 'hub',
    scope: 'read:jira-user read:jira-work write:jira-work offline_access read:me',
    redirect_uri: `${location.origin}/jira-account`,
    state: '/crash?page=2&a=b',
    response_type: 'code',
  })
  expect(jiraCloudLoginUrl({ clientId: 'hub' })).toContain('&state=&')
  const apiParam = { urls: { baseUrl: 'https://a.test/base/' } } as Parameters<
    typeof jiraServerLoginUrl
  >[0]['apiParam']
  expect(jiraServerLoginUrl({ namespace: 'n', apiParam })).toBe(
    'https://a.test/base/iam/v3/oauth1/namespaces/n/platforms/jiraserver/authorize',
  )
  // This has to run before a path is stored, as it expects null.
  expect(loadRedirectPath()).toEqual(left(null))
  persistRedirectPath('/crash')
  expect(loadRedirectPath()).toEqual(right('/crash'))
})
