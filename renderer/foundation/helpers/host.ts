import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { memoize } from '../../../shared/core/cache.ts'
import { unsafeConsumeAppVars } from '../bridge/app-vars.ts'

/** Reading the app variables blocks the page, and the platform never changes. */
const readPlatform = memoize((_shell: PageShell) => unsafeConsumeAppVars().processInfo.platform)

/** For code outside components; inside them `useAppVars` tells the same. */
export const isMacOs = (): boolean => !!window.hubShell && readPlatform(window.hubShell) === 'darwin'
