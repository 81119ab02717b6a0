/** Small functions that many screens share and that hold no state. */
import { trimCharFromStringEnd } from '../../../shared/text/urls.ts'

export { trimWhitespace as removeWhitespace } from '../../../shared/text/strings.ts'
export { debounce, DEFAULT_DEBOUNCE_DELAY } from './debounce.ts'
export { checkAvailableDiskSpace, getDriveFreeSpace, isSufficientDiskSpace, nameDrive } from './disk-space.ts'
export type { SendDiagnostic } from './disk-space.ts'
export { isMacOs } from './host.ts'
export { visitInSlices } from './in-slices.ts'
export { cutLongPath, cutLongText, MOST_CHARACTERS } from './long-texts.ts'
export { convertToBps } from './speeds.ts'

/** In the system's browser, whose page learns nothing of the hub. */
export const openOutside = (url: string | URL): void => void window.open(url, '_blank', 'noreferrer')

/** What links to a shared channel begin with. */
export const getDynamicBaseUrl = (baseUrl: string): string =>
  `${trimCharFromStringEnd(baseUrl)}/join-shared-channel`

/** Cuts repeated slashes to one, but for those of a scheme. */
export const cleanURL = (url: string): string => url.replace(/([^:])\/{2,}/g, '$1/')
