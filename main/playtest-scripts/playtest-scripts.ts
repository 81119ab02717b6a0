/** Runs a studio's scripts before and after the game of a playtest. The page decides which lines to run, and when. */
import { PlaytestScriptChannels } from '../../shared/playtest-scripts/channels.ts'
import type { Feature } from '../frame/hub.ts'
import { makeScriptLines } from './script-lines.ts'
import { makeSessionFolders } from './session-folders.ts'

export const playtestScriptsFeature: Feature = {
  name: 'playtest scripts',
  channels: [PlaytestScriptChannels],
  start({ bridge, machine, onStop }) {
    const lines = makeScriptLines(machine)
    const folders = makeSessionFolders(machine)
    onStop(lines.stop)
    bridge.bindEndpoints(PlaytestScriptChannels, {
      runLine: lines.run,
      abortLine: lines.abort,
      makeSessionFolder: folders.make,
      findSession: folders.findSession,
    })
  },
}
