import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { memoize } from '../../../shared/core/cache.ts'
import { unsafeConsumeAppVars } from '../bridge/app-vars.ts'

/** Cached, because reading the app variables blocks the page, and the platform never changes. */
const readPlatform = memoize((_shell: PageShell) => unsafeConsumeAppVars().processInfo.platform)

/** For code outside components. Components use `useAppVars`. */
export const isMacOs = (): boolean => !!window.hubShell && readPlatform(window.hubShell) === 'darwin'
