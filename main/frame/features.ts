import type { Feature } from './hub.ts'

/**
 * The main process's features in the order in which they start. Each waits for the one before it;
 * those of an inner list start together.
 */
export const startUpOrder: readonly (Feature | readonly Feature[])[] = []
