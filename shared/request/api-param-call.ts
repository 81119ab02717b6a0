import type { Clock } from '../core/clock.ts'
import { BaseAppEvent } from '../core/events.ts'
import { isLeft, left } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import { APIAsyncParam } from './api-param.ts'
import type { APIParam } from './api-param.ts'
import { isAbort, MissingSessionError } from './failures.ts'
import type { ExtendedFetchErrors, FetchErrors } from './failures.ts'
import { withStandardizedRetry } from './request-retry.ts'

/** Shared by the whole process. */
export const APIParamCallEvents = new BaseAppEvent<{ noNetwork: null }>()

/** An operation's arguments without `apiParam`. */
export type WithoutAPIParam<Argument> = {
  [K in keyof Argument as K extends 'apiParam' ? never : K]: Argument[K]
}

export type BackendOperation<Argument extends { apiParam: APIParam }, A> = (
  argument: Argument,
) => Promise<Result<FetchErrors, A>>

/** Calls an operation once, with the current session. */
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

/** Like `call`, but with the standard retry. Each attempt uses the session that is current by then. */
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

/** Wraps an operation so that it returns a transformed result. */
const transformAPICall =
  <Argument extends { apiParam: APIParam }, A, B>(
    operation: BackendOperation<Argument, A>,
    transform: (result: Result<FetchErrors, A>) => Result<FetchErrors, B>,
  ): BackendOperation<Argument, B> =>
  async (argument) =>
    transform(await operation(argument))

export const APIParamCall = { call, callWithRetry, transformAPICall }
