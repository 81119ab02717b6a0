import { expect, test, vi } from 'vitest'

import { FetchErrorNetwork, FetchErrorWithResponse } from '../../shared/request/failures.ts'
import { queryClient } from './query-client.ts'

const refusal = (code: number) => FetchErrorWithResponse.make({ code, url: '' })

test.each([
  ['no answer', FetchErrorNetwork.make({}), 3],
  ['a broken backend', refusal(500), 3],
  ['a missing right', refusal(403), 1],
])('a query that fails for %s is asked again only where that may help', async (_, failure, attempts) => {
  vi.useFakeTimers()
  const queryFn = vi.fn(() => Promise.reject(failure))
  const query = queryClient.fetchQuery({ queryKey: ['user', failure], queryFn })
  const failed = expect(query).rejects.toBe(failure)
  await vi.runAllTimersAsync()
  await failed
  expect(queryFn).toHaveBeenCalledTimes(attempts)
  vi.useRealTimers()
  queryClient.clear()
})
