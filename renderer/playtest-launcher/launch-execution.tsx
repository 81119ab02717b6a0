import { useEffect, useReducer, useState } from 'react'

import type { BaseAppEvent } from '../../shared/core/events.ts'
import { useWhenGone } from '../foundation/hooks/hooks.ts'
import { PlaytestLaunchDialogExecution } from './launch-view.tsx'
import { PlaytestExecutor } from './playtest-executor.ts'
import type { PlaytestRequest } from './playtest-executor.ts'
import type { GameStart } from './playtest-game.ts'

/** Renders again after a change, but at most once per frame, since a game may print thousands of lines. */
function useRedraws(events: BaseAppEvent<{ change: null }>): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    let frame = 0
    const draw = () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0
        redraw()
      })
    }
    // Catches up with the changes from while the page was hidden.
    draw()
    const stop = events.subscribe('change', draw)
    return () => {
      stop()
      cancelAnimationFrame(frame)
    }
  }, [events])
}

interface LaunchExecutionProps {
  /** Only the first value is used. */
  request: PlaytestRequest
  /** Called once the whole launch has ended. */
  onEnd(start: GameStart): void
  onClose(): void
}

export function LaunchExecution({ request, onEnd, onClose }: LaunchExecutionProps) {
  const [executor] = useState(() => PlaytestExecutor.make(request))
  useRedraws(executor.events)
  useEffect(() => void executor.execute(), [executor])
  useWhenGone(() => {
    executor.abort()
    void executor.execute().then(onEnd)
  })

  async function close() {
    onEnd(await executor.execute())
    onClose()
  }
  return (
    <PlaytestLaunchDialogExecution
      state={executor.getState()}
      isAborted={executor.isAborted()}
      onAbort={executor.abort}
      onClose={() => void close()}
    />
  )
}
