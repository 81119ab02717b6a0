import { useRef, useState } from 'react'

import { errorDecoder } from '../../../shared/request/backend-error.ts'
import type { EventSocket } from './event-socket.ts'
import type { EventResponse, RequestFunction } from './messages.ts'
import { RefusalCodec } from './messages.ts'
import { useWebSocketContext } from './web-socket-provider.ts'

interface Callbacks {
  onSuccess?(response: EventResponse): unknown
  onError?(response: EventResponse, errorMessage: string): unknown
}

interface RequestState {
  isLoading: boolean
  response: { isSuccess: true; data: EventResponse } | null
  error: { isError: true; errorMessage: string } | null
}

const idle: RequestState = { isLoading: false, response: null, error: null }

function readResponse(response: EventResponse): RequestState {
  if (response.code === 200) return { ...idle, response: { isSuccess: true, data: response } }
  const { payload } = response
  return {
    ...idle,
    error: {
      isError: true,
      errorMessage: RefusalCodec.is(payload) ? payload.errorMessage : errorDecoder(null),
    },
  }
}

/**
 * Sends requests to the event service. Requests made while another one is open share its id, and the first reply
 * settles them all. While no game is open, nothing is sent.
 */
export function useWebSocketRequest({ onSuccess, onError }: Callbacks = {}) {
  const { socket } = useWebSocketContext()
  const [state, setState] = useState(idle)
  const open = useRef<{ socket: EventSocket; id: string } | null>(null)

  async function request(func: RequestFunction, { payload }: { payload: object }): Promise<void> {
    if (!socket) return
    if (open.current?.socket === socket) return void socket.ask(func, payload, open.current.id)
    const id = crypto.randomUUID()
    open.current = { socket, id }
    setState((current) => ({ ...current, isLoading: true }))
    const response = await socket.ask(func, payload, id)
    open.current = null
    const settled = readResponse(response)
    setState(settled)
    if (settled.error) onError?.(response, settled.error.errorMessage)
    else onSuccess?.(response)
  }
  return { ...state, isReady: socket !== null, request }
}
