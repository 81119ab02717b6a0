import type { Clock } from '../core/clock.ts'
import { BaseAppEvent } from '../core/events.ts'
import { isLeft, left } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import { APIAsyncParam } from './api-param.ts'
import type { APIParam } from './api-param.ts'
import { isAbort, MissingSessionError } from './failures.ts'
import type { ExtendedFetchErrors, FetchErrors } from './failures.ts'
import { withStandardizedRetry } from './request-retry.ts'

/** One hub per process. */
export const APIParamCallEvents = new BaseAppEvent<{ noNetwork: null }>()

/** The arguments that are left to give once the session is known. */
export type WithoutAPIParam<Argument> = {
  [K in keyof Argument as K extends 'apiParam' ? never : K]: Argument[K]
}

export type BackendOperation<Argument extends { apiParam: APIParam }, A> = (
  argument: Argument,
) => Promise<Result<FetchErrors, A>>

/** Calls the operation as the member who is signed in now, once. */
async function call<Argument extends { apiParam: APIParam }, A>(
  param: APIAsyncParam | APIParam,
  operation: BackendOperation<Argument, A>,
  argument: WithoutAPIParam<Argument>,
): Promise<Result<ExtendedFetchErrors, A>> {
  const apiParam = await APIAsyncParam.toAPIParamFromUnion(param)
  if (!apiParam) return left(MissingSessionError.make(null))
  return operation({ ...argument, apiParam } as unknown as Argument)
}

export const meansNoNetwork = (failure: ExtendedFetchErrors): boolean =>
  failure.load.data?.detail?.toLowerCase() === 'failed to fetch' && !isAbort(failure)

/** The same under the standard retry. Every attempt uses the session as it is at that moment. */
async function callWithRetry<Argument extends { apiParam: APIParam }, A>(
  param: APIAsyncParam | APIParam,
  operation: BackendOperation<Argument, A>,
  argument: WithoutAPIParam<Argument>,
  clock?: Clock,
): Promise<Result<ExtendedFetchErrors, A>> {
  const result = await withStandardizedRetry(() => call(param, operation, argument), clock)
  if (isLeft(result) && meansNoNetwork(result.left)) APIParamCallEvents.emit('noNetwork', null)
  return result
}

/** Reshapes an operation's result, so that it can be called through the two above. */
const transformAPICall =
  <Argument extends { apiParam: APIParam }, A, B>(
    operation: BackendOperation<Argument, A>,
    transform: (result: Result<FetchErrors, A>) => Result<FetchErrors, B>,
  ): BackendOperation<Argument, B> =>
  async (argument) =>
    transform(await operation(argument))

export const APIParamCall = { call, callWithRetry, transformAPICall }
