import { useEffect, useReducer, useState } from 'react'

import type { BaseAppEvent } from '../../shared/core/events.ts'
import { useWhenGone } from '../foundation/hooks/hooks.ts'
import { PlaytestLaunchDialogExecution } from './launch-view.tsx'
import { PlaytestExecutor } from './playtest-executor.ts'
import type { PlaytestRequest } from './playtest-executor.ts'
import type { GameStart } from './playtest-game.ts'

/** Draws again after a change, at most once for each picture: a game may print thousands of lines meanwhile. */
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
    // Nobody has listened while the page was hidden.
    draw()
    const stop = events.subscribe('change', draw)
    return () => {
      stop()
      cancelAnimationFrame(frame)
    }
  }, [events])
}

interface LaunchExecutionProps {
  /** Later ones are ignored. */
  request: PlaytestRequest
  /** Everything is over, and whoever waits for the game may go on. */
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
