/**
 * Names every clickable control for the usage analytics. An id is a path from the area of the hub to the control. The
 * analysts' reports depend on these ids, and the ids do not always match their keys: never derive or rename one.
 */
export { CLICK_DATA_EVENTS } from './click-data-hub.ts'
export { CLICK_DATA_EVENTS_WEB } from './click-data-web.ts'

/** The attribute that holds an element's id. */
export const CLICK_DATA_ATTRIBUTE = 'data-analytic-click-data'
