import { createContext, use } from 'react'

import { createCrashableProviderProxy } from '../../shared/core/clean-up.ts'
import type { BaseAppEvent } from '../../shared/core/events.ts'
import type { UploadDesk } from './engine/upload-desk.ts'

export interface Uploads extends UploadDesk {
  /** "trackChange": a track delivers another build, or all files of its build have arrived. */
  events: BaseAppEvent<{ trackChange: null }>
}

export const UploadsContext = createContext(createCrashableProviderProxy<Uploads>('Uploads'))

export const useUploads = (): Uploads => use(UploadsContext)
