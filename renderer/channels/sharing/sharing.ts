/** The people of a channel. */
export { inPortions } from './find-users.ts'
export { useSubscribers } from './subscribers.ts'
