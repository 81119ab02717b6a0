/** Keeps followed tracks at their newest build, depending on the member's settings. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { downloadManagerProxy, smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'
import { startAutoUpdateWorker } from './auto-update-worker.ts'
import { followTracks, lookAt } from './followed-tracks.ts'
import type { FollowedTrack } from './followed-tracks.ts'
import type { TrackFacts } from './judge-track.ts'
import { logPass, logVerdict } from './pass-log.ts'
import { makeUpdateActions } from './update-actions.ts'
import type { AutoUpdateParts } from './update-actions.ts'

interface Followed extends FollowedTrack, TrackFacts {}

/**
 * Waits for both installers even if the first says yes. If either call fails, the whole pass fails
 * with it.
 */
async function isBuildRunning(): Promise<boolean> {
  const installers = [downloadManagerProxy, smartBuildManagerProxy]
  return (await Promise.all(installers.map((installer) => installer.isBuildRunning(null)))).includes(true)
}

/**
 * Connects the parts of the automatic update. `followTracks` supplies the tracks, `gather`
 * collects the facts of a pass, and the worker takes its actions from `makeUpdateActions`. Both
 * `followTracks` and the caller's `lookAgain` use `tell` to announce a change.
 */
export function startAutoUpdates(given: AutoUpdateParts) {
  // With a time limit, since a pass waits for the requests of all its tracks.
  const apiAsyncParam = APIAsyncParam.withAnswerLimit(given.caller.apiAsyncParam)
  // A copy, so the caller's own object keeps its parameter without the limit.
  const parts = { ...given, caller: { ...given.caller, apiAsyncParam } }
  const { clock, caller, openGame, layer, getHost } = parts
  const changes = new BaseAppEvent<{ change: null }>()
  const tell = () => void changes.emit('change', null)
  // A single track with `autoDownload` is enough, and the settings are then not loaded.
  async function isWanted(): Promise<boolean> {
    const isOwnWish = Object.values(getHost().getWishes()).some(({ autoDownload }) => autoDownload)
    return isOwnWish || (await getHost().getSettings()).autoUpdateDownloadChannel
  }
  const tracks = followTracks({ clock, caller, mirrors: layer, isWanted, tell })
  // Remembers that the log already says so, which keeps repeated passes from logging it again
  // until updates are wanted once more.
  let isOff = false

  async function findFacts({ track, binding }: FollowedTrack, mayResume: boolean): Promise<Followed> {
    const headBuildId = track.builds[0]?.build_id ?? null
    const { gameId, buildId: installedBuildId } = binding.criteria
    // If the newest and the installed build are both `b7`, the look is skipped and `installed` is
    // null. When installs may be resumed, even such a track needs it. A track without builds has a
    // null head, which differs from the installed id.
    const needsLook = mayResume || headBuildId !== installedBuildId
    return {
      track,
      binding,
      isOfOpenGame: gameId === openGame.id,
      automation: getHost().getWishes()[track.id] ?? null,
      updatedAt: new Date(track.updated_at),
      headBuildId,
      installedBuildId,
      installed: needsLook ? await lookAt(binding) : null,
      isLocked: getHost().checkIsLocked(track.id),
    }
  }

  async function gather({ mayResume }: { mayResume: boolean }) {
    if (!(await isWanted())) {
      if (!isOff)
        logPass(' automationConfigMap and globalAutoDownloadLKG.autoUpdateDownloadChannel is not enabled')
      isOff = true
      return null
    }
    isOff = false
    const settings = await getHost().getSettings()
    const followed = tracks.list()
    // Paused installs are resumed in the first pass only, so a pass without tracks must not count.
    if (!followed) return null
    const facts = await Promise.all(followed.map((track) => findFacts(track, mayResume)))
    // Asked after the facts are collected, so the answer is the most recent of them.
    return { tracks: facts, settings, isGameRunning: await isBuildRunning() }
  }

  const stopWorker = startAutoUpdateWorker<Followed>({
    clock,
    gather,
    note: (followed, verdict, settings) => logVerdict(followed.track.id, followed, verdict, settings),
    prepare: makeUpdateActions(parts),
    // Resolves at the next change. After an abort it stays pending, so it must not be the only
    // thing the worker waits for.
    untilChange: (signal) =>
      new Promise((resolve) => {
        // The subscription lasts until the signal aborts, not until the first change. Further
        // changes have no effect, since a promise resolves once.
        const stop = changes.subscribe('change', () => resolve(null))
        signal.addEventListener('abort', stop, { once: true })
      }),
    report: reportTo('[AutoUpdateWorker]'),
  })

  return {
    /** Call it when the member's settings have changed. */
    lookAgain: tell,
    stop(): void {
      stopWorker()
      tracks.stop()
    },
  }
}
