/** Small stateless functions that many screens share. */
import { trimCharFromStringEnd } from '../../../shared/text/urls.ts'

export { trimWhitespace as removeWhitespace } from '../../../shared/text/strings.ts'
export { debounce, DEFAULT_DEBOUNCE_DELAY } from './debounce.ts'
export { checkAvailableDiskSpace, getDriveFreeSpace, isSufficientDiskSpace, nameDrive } from './disk-space.ts'
export type { SendDiagnostic } from './disk-space.ts'
export { isMacOs } from './host.ts'
export { visitInSlices } from './in-slices.ts'
export { cutLongPath, cutLongText, MOST_CHARACTERS } from './long-texts.ts'
export { convertToBps } from './speeds.ts'

/** Opens the system's browser. The opened page gets neither a referrer nor access to the hub's window. */
export const openOutside = (url: string | URL): void => void window.open(url, '_blank', 'noreferrer')

/** The start of every link to a shared channel. */
export const getDynamicBaseUrl = (baseUrl: string): string =>
  `${trimCharFromStringEnd(baseUrl)}/join-shared-channel`

/** Reduces repeated slashes to one, except after a scheme such as "https:". */
export const cleanURL = (url: string): string => url.replace(/([^:])\/{2,}/g, '$1/')
