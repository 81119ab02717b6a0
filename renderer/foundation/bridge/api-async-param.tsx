/** Gives components what their backend calls need. Provided once at the page's root. */
import { createContext, use, useLayoutEffect, useMemo, useState } from 'react'
import type { ComponentPropsWithRef, ComponentType, ElementType } from 'react'

import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'

export const APIAsyncParamContext = createContext(
  createCrashableProviderProxy<APIAsyncParam>('APIAsyncParam'),
)

/** For calls that must continue after the component has unmounted. */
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

/** Calls made with it are cancelled when the component unmounts. */
export function useAPIAsyncParamContext(): APIAsyncParam {
  const { getSessionFn, getForUnauthorized, urls, fetch } = use(APIAsyncParamContext)
  const [lifetime] = useState(makeLifetime)

  // A layout effect, so that it runs before the effects that make calls. In development, React mounts effects twice.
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

/** Passes the parameter to components that cannot use hooks. A `ref` is passed on like any other prop. */
function withAPIAsyncParam<Wrapped extends ElementType>(Component: Wrapped) {
  const Inner = Component as ComponentType<object>
  return function WithAPIAsyncParam(props: Omit<ComponentPropsWithRef<Wrapped>, 'apiAsyncParam'>) {
    const apiAsyncParam = useAPIAsyncParamContextNonAborting()
    return <Inner {...{ ...props, apiAsyncParam }} />
  }
}

export const APIAsyncParamAdapter = { withAPIAsyncParam, withAPIAsyncParamRef: withAPIAsyncParam }
