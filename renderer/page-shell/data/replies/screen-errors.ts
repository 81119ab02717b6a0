/** Screens of reports read the backend's reply themselves, and show an error beside the data that came after it. */
export const screenErrors = { keepsError: true, message: 'detail' } as const

/** The same for reads and changes that begin without the last error. */
export const freshErrors = { message: 'detail' } as const
