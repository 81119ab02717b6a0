/** Finds the people of a channel for other features. */
export { inPortions } from './find-users.ts'
export { useSubscribers } from './subscribers.ts'
