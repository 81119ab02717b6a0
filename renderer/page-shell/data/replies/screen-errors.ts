/**
 * For screens of reports, which interpret the backend's reply themselves. The last error stays visible even after
 * newer data has arrived.
 */
export const screenErrors = { keepsError: true, message: 'detail' } as const

/** The same, but the last error disappears when a new request begins. */
export const freshErrors = { message: 'detail' } as const
