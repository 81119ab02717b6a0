/** How components get what their backend calls need. The page's root provides it once. */
import { createContext, use, useLayoutEffect, useMemo, useState } from 'react'
import type { ComponentPropsWithRef, ComponentType, ElementType } from 'react'

import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'

export const APIAsyncParamContext = createContext(
  createCrashableProviderProxy<APIAsyncParam>('APIAsyncParam'),
)

/** For calls that go on when the component goes away. */
export const useAPIAsyncParamContextNonAborting = (): APIAsyncParam => use(APIAsyncParamContext)

function makeLifetime() {
  let controller = new AbortController()
  return {
    getSignal: () => controller.signal,
    begin() {
      if (controller.signal.aborted) controller = new AbortController()
      return () => controller.abort()
    },
  }
}

/** Calls made with it are cancelled when the component goes away. */
export function useAPIAsyncParamContext(): APIAsyncParam {
  const { getSessionFn, getForUnauthorized, urls, fetch } = use(APIAsyncParamContext)
  const [lifetime] = useState(makeLifetime)

  // Runs before the effects that make calls, which in development are mounted twice.
  useLayoutEffect(() => lifetime.begin(), [lifetime])

  return useMemo(
    () => ({
      getSessionFn,
      getForUnauthorized,
      urls,
      fetch,
      getAbortControllerSignal: lifetime.getSignal,
    }),
    [getSessionFn, getForUnauthorized, urls, fetch, lifetime],
  )
}

/** Hands the parameter to components that cannot use hooks. A reference goes on to them like any property. */
function withAPIAsyncParam<Wrapped extends ElementType>(Component: Wrapped) {
  const Inner = Component as ComponentType<object>
  return function WithAPIAsyncParam(props: Omit<ComponentPropsWithRef<Wrapped>, 'apiAsyncParam'>) {
    const apiAsyncParam = useAPIAsyncParamContextNonAborting()
    return <Inner {...{ ...props, apiAsyncParam }} />
  }
}

export const APIAsyncParamAdapter = { withAPIAsyncParam, withAPIAsyncParamRef: withAPIAsyncParam }
