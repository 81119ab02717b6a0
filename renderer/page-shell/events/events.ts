/**
 * Live events of the member's studio. The connection is open while one of the studio's games is open:
 *
 *   const { releaseBanner } = useSubscribedEvent()
 *   const { request } = useWebSocketRequest({ onSuccess: () => userEvent?.fetchHistory() })
 */
export { WebSocketEventNamesEnum } from './messages.ts'
export type { EventOf } from './messages.ts'
export type { EventStream } from './event-stream.ts'
export type { SubscribedEvents } from './subscribed-events.ts'
export { useSubscribedEvent, WebSocketProvider } from './web-socket-provider.ts'
export { useWebSocketRequest } from './use-web-socket-request.ts'
