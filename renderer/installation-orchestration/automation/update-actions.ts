/** Updates one track to its newest build, or resumes the install that it has. */
import type { Build } from '../../../shared/api/builds/records.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, isRight, left } from '../../../shared/core/result.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { notifyStartDownload } from '../../foundation/overlay/overlay.ts'
import { downloadTelemetryProxy } from '../../foundation/proxies/proxies.ts'
import { fetchTrackByIdWithRetry } from '../../page-shell/data/calls/tracks.ts'
import type { BuildOrder } from '../engine/build-job.ts'
import { parentOf } from '../engine/install-folder.ts'
import { askBuildState, folderOf } from '../engine/installers.ts'
import { recall } from '../engine/memory.ts'
import { findReference } from '../engine/references.ts'
import type { IdenticalBuildLayer } from '../identical-build-layer.ts'
import { canBePlayed } from '../installed/build-state.ts'
import type { RecordStores } from '../cache/persisted-maps.ts'
import { handleAutoUpdateFinish } from './after-update.ts'
import type { FollowedTrack } from './followed-tracks.ts'
import type { AutoUpdateSettings } from './judge-track.ts'
import { logPass } from './pass-log.ts'
import { readReply } from './read-reply.ts'
import type { TrackAutomation } from './track-wishes.ts'
import { findGame, findOrder } from './update-order.ts'

type Game = BuildOrder['gameInfo']['game']

/** The settings of the page, and callbacks to show what happens. */
export interface AutoUpdateHost {
  getSettings(): Promise<AutoUpdateSettings>
  /** By track id. */
  getWishes(): Readonly<Record<string, TrackAutomation>>
  checkIsLocked(trackId: string): boolean
  /** Stops updating the track until the member has made space. */
  lock(trackId: string, drives: CheckAvailableDiskSpace[]): void
  /** `build` is undefined when an older install is resumed. */
  showPreparing(trackId: string, isPreparing: boolean, build?: Build): void
  sendUpdateTime(build: Build, gameId: string, seconds: number): void
}

export interface AutoUpdateParts {
  clock: Clock
  caller: OfNamespace
  openGame: Game
  layer: Pick<
    IdenticalBuildLayer,
    'actionApis' | 'controlBindingTracker' | 'controlReferenceTracker' | 'smartBuildControlBindingTracker'
  >
  stores: Pick<RecordStores, 'builds' | 'games' | 'versions'>
  getHost(): AutoUpdateHost
}

export function makeUpdateActions({ clock, caller, openGame, layer, stores, getHost }: AutoUpdateParts) {
  const { actionApis } = layer
  const sources = { caller, stores }

  async function prepare(followed: FollowedTrack, verdict: 'resume' | 'update') {
    const { track, binding } = followed
    const game = binding.criteria.gameId === openGame.id ? openGame : await findGame(sources, followed)
    if (!game || game === 'gone') {
      logPass(' Failed get game detail', {}, track.id)
      return nothingToDo
    }
    if (verdict === 'resume' && recall(binding.controlId).isPausedByMember) return nothingToDo
    if (verdict === 'resume') return () => whilePreparing(track.id, () => resume(followed, game))
    const order = await findOrder(sources, followed, game)
    if (order === 'gone') return nothingToDo
    return order && (() => whilePreparing(track.id, () => update(followed, order), order.to.build))
  }

  async function whilePreparing(trackId: string, work: () => Promise<unknown>, build?: Build): Promise<void> {
    getHost().showPreparing(trackId, true, build)
    try {
      await work()
    } finally {
      getHost().showPreparing(trackId, false, build)
    }
  }

  async function resume({ track, binding }: FollowedTrack, game: Game): Promise<void> {
    const { gameId, gameVersionId } = binding.criteria
    const version = await stores.versions.getOrFetch({ gameId, gameVersionId })
    const label = labelOf(game, isRight(version) ? version.right.version_string : '')
    const resumed = await actionApis.doResume({ binding })
    if (isLeft(resumed)) return
    notifyStartDownload(label)
    const gameInfo = { game, namespace: caller.namespace }
    const callback = () => handleAutoUpdateFinish({ label, track, gameInfo })
    actionApis.onInstallFinish({ id: binding.controlId, callback })
  }

  async function update(followed: FollowedTrack, action: BuildOrder): Promise<void> {
    const { track, binding } = followed
    const installationDir = parentOf(await folderOf(binding.controlId))
    const drives = await findLackOfRoom(action, installationDir)
    if (drives) {
      logPass('[InsufficientStorage] Lock the track from updating', { drives }, track.id)
      return getHost().lock(track.id, drives)
    }
    const { gameInfo, to } = action
    const label = labelOf(gameInfo.game, to.version.version_string)
    const finish = () => handleAutoUpdateFinish({ label, track, gameInfo })
    const result = await actionApis.addAutoUpdateJob({
      action,
      installationDir,
      checkStillDue: () => checkStillDue(followed, to.build),
      async onFinish(controlId) {
        await finish()
        // Its time is that of the download's start, or of its resumption after a pause.
        const begun = await downloadTelemetryProxy.getTelemetryByControlId(controlId)
        const seconds = begun ? Math.round((clock.now() - Date.parse(begun.datetime)) / 1000) : 0
        if (seconds > 0) getHost().sendUpdateTime(to.build, gameInfo.game.id, seconds)
      },
    })
    logPass(
      ' / runUpdate / updateAction',
      {
        isBegun: isRight(result),
        ...(isLeft(result) && { reason: result.left }),
        buildId: to.build.id,
      },
      track.id,
    )
    if (isLeft(result)) return
    const { controlId, isDownloading } = result.right
    if (isDownloading) notifyStartDownload(label)
    // If nothing had to be downloaded, there is no event for the end of the download.
    else if (canBePlayed(await askBuildState(controlId))) await finish()
  }

  /**
   * While the job waited, the member may have removed the build or installed the new one, and a colleague may have
   * changed the head.
   */
  async function checkStillDue({ track, binding }: FollowedTrack, build: Build): Promise<boolean> {
    const reference = await findReference({ type: 'track', trackId: track.id })
    if (reference?.controlId !== binding.controlId) return false
    const { gameId } = binding.criteria
    const latest = readReply(await fetchTrackByIdWithRetry({ ...caller, gameId, trackId: track.id }))
    return latest !== null && latest !== 'gone' && latest.builds[0]?.build_id === build.id
  }

  /** Null if there is enough space, or if that is unknown. */
  async function findLackOfRoom(action: BuildOrder, folder: string) {
    if (await actionApis.checkDestinationBuildAvailable(action)) return null
    const drives = await actionApis.checkRoom(action, folder).catch((error: unknown) => {
      logPass(' / checkIsAvailableDiskSpace', { error }, action.to.track?.id)
      return left(null)
    })
    return isRight(drives) && drives.right.some(({ isInsufficient }) => isInsufficient) ? drives.right : null
  }

  return prepare
}

const nothingToDo = async () => {}
const labelOf = (game: Game, version: string) => `${game.name} version ${version}`
