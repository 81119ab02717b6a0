/**
 * Names every clickable control for the usage analytics. An id is the path from the area of the hub down to the
 * control. Ids are what the analysts' reports are built on: they do not follow from their keys, so never derive
 * one and never rename one.
 */
export { CLICK_DATA_EVENTS } from './click-data-hub.ts'
export { CLICK_DATA_EVENTS_WEB } from './click-data-web.ts'

/** The attribute in which an element carries its id. */
export const CLICK_DATA_ATTRIBUTE = 'data-analytic-click-data'
