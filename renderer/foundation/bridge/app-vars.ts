import { createContext, use } from 'react'

import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import { AppVarsCodec, channelName } from '../../../shared/frame/app-vars.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { makeIpcSyncObjectProviderConsumer } from './bridge.ts'

/** Reads the app variables from the main process, synchronously. Called once, before the first render. */
export function unsafeConsumeAppVars(): AppVars {
  const appVars = makeIpcSyncObjectProviderConsumer(channelName.appVars.provide)()
  if (!AppVarsCodec.is(appVars)) throw new Error('AppVarsIPCError: Type mismatch')
  return appVars
}

export const AppVarsContext = createContext(createCrashableProviderProxy<AppVars>('AppVars'))

export const useAppVars = (): AppVars => use(AppVarsContext)
