import { BaseAppEvent, type Unsubscribe } from '../../../shared/core/events.ts'
import type { ShellWindow, WindowEvent } from '../shell.ts'

export interface WindowEvents extends Pick<ShellWindow, 'on' | 'onCloseRequest'> {
  emit(event: WindowEvent): void
  /** Asks all `onCloseRequest` listeners. A single "keep" is enough to keep the window open. */
  mayClose(): boolean
}

export function makeWindowEvents(): WindowEvents {
  const events = new BaseAppEvent<Record<WindowEvent, null>>()
  const deciders = new Set<() => 'close' | 'keep'>()

  function onCloseRequest(decide: () => 'close' | 'keep'): Unsubscribe {
    deciders.add(decide)
    return () => void deciders.delete(decide)
  }

  return {
    on: (event, listener) => events.subscribe(event, () => listener()),
    emit: (event) => void events.emit(event, null),
    onCloseRequest,
    mayClose: () => [...deciders].map((decide) => decide()).every((decision) => decision === 'close'),
  }
}
