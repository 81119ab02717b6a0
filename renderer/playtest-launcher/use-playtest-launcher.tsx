import { useCallback, useState } from 'react'

import type { Track } from '../../shared/api/tracks/records.ts'
import { memoize } from '../../shared/core/cache.ts'
import { left, right } from '../../shared/core/result.ts'
import type { ExecuteCall, InstallationViewActionOverride } from '../installation/installation.ts'
import { PlaytestCardLaunchDialog } from './launch-dialog.tsx'
import type { PlaytestLaunch } from './launch-dialog.tsx'
import type { GameStart } from './playtest-game.ts'

/** Allows one launch at a time, because there is only one dialog. */
function makeOverrides(show: (launch: PlaytestLaunch) => void) {
  let isBusy = false

  async function launch(track: Track, { executeFn, executeParams }: ExecuteCall): Promise<GameStart> {
    if (isBusy) return left('Another playtest is being launched')
    isBusy = true
    const [executeParam] = executeParams
    const { promise: started, resolve } = Promise.withResolvers<GameStart>()
    show({ track, executeFn, executeParam, executePromiseResolve: resolve })
    return started.finally(() => (isBusy = false))
  }
  return memoize((track: Track): InstallationViewActionOverride => ({
    execute: right((call) => launch(track, call)),
  }))
}

const hasScript = ({ pre_script, post_script }: Track) => (pre_script + post_script).trim() !== ''

export function usePlaytestLauncher() {
  const [shown, show] = useState<PlaytestLaunch | null>(null)
  const [overrides] = useState(() => makeOverrides(show))
  return {
    /**
     * The override for the card of this track, which runs the track's scripts around the game. Undefined if the track
     * has none.
     */
    overrideFor: useCallback(
      (track: Track) => (hasScript(track) ? overrides(track) : undefined),
      [overrides],
    ),
    dialog: shown && <PlaytestCardLaunchDialog playtestLaunchData={shown} onClose={() => show(null)} />,
  }
}
