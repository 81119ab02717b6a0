import { keepPreviousData, QueryClient } from '@tanstack/react-query'

import { FetchErrorWithResponse } from '../../shared/request/failures.ts'
import { StatusCodes } from '../../shared/request/status-codes.ts'

const MOST_RETRIES = 2

/** Asking again would not change them. */
const FINAL_ANSWERS: readonly number[] = [
  StatusCodes.UNAUTHORIZED,
  StatusCodes.ACCESS_FORBIDDEN,
  StatusCodes.NOT_FOUND,
]

const isFinal = (failure: unknown): boolean =>
  FetchErrorWithResponse.codec.is(failure) && FINAL_ANSWERS.includes(failure.load.data.code)

/** Holds what the backend has told. The page has one. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      placeholderData: keepPreviousData,
      refetchOnWindowFocus: false,
      retry: (retries, failure) => retries < MOST_RETRIES && !isFinal(failure),
      // The studio's backend may stand in a network that the browser takes for none.
      networkMode: 'always',
    },
  },
})
