/** Usage statistics, sent to Google Analytics. */
export { analyticEvent, CustomerSatisfactionValue } from './analytic-event.ts'
export { makeGoogleAnalyticsClient } from './client.ts'
export type { GoogleAnalyticsClient } from './client.ts'
export { GoogleAnalyticsImpl } from './google-analytics.tsx'
export { GoogleAnalyticsInit } from './google-analytics-init.tsx'
