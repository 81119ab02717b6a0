/** Removes builds. `uninstall` returns as soon as the removal has begun. */
import { existsSync } from 'node:fs'
import { lstat, readdir, rm } from 'node:fs/promises'
import path from 'node:path'

import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isRight, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { UninstallRequest } from '../../../shared/installers/download-manager-channels.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { removePatiently } from '../../files/remove-patiently.ts'
import type { FindFolder, UsedFolders } from '../folders/folders.ts'
import type { HeldBuilds } from '../held-builds/held-builds.ts'
import { downloadLog } from '../log.ts'
import { uninstall, UninstallController } from '../removal/uninstall.ts'
import { loadManifest } from '../stores/control-files.ts'
import { resolveProgressPath } from '../stores/paths.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { deleteDirIfEmpty } from '../transfer/bounded-files.ts'
import type { Controls } from './controls.ts'
import { hasLostProgress } from './download-states.ts'
import type { DownloadStates } from './download-states.ts'
import { replaceRecord } from './lost-record.ts'
import type { ManagerEvents } from './manager-events.ts'
import type { ManagerLocks } from './manager-locks.ts'
import { spareSharedFiles } from './shared-folder.ts'

export interface Removals {
  uninstall(request: UninstallRequest): Promise<Result<unknown, Control>>
  /** Resolves once the build is removed, or its removal has stopped. Null if it is not being removed. */
  removalOf(controlId: string): Promise<unknown> | null
  /**
   * Call this before the hub ends. Each removal stops between two files, and the member can continue it after the next
   * start.
   */
  stopRemovals(): Promise<void>
}

interface RemovalsParts {
  locks: Pick<ManagerLocks, 'uninstallMap'>
  usedFolders: Pick<UsedFolders, 'findSharers'>
  events: Pick<ManagerEvents, 'uninstallation'>
  states: Pick<DownloadStates, 'makeDownloadStateTree'>
  progressCache: Pick<
    ProgressCache,
    'load' | 'loadImmediate' | 'lastLoadErrorMap' | 'hardSync' | 'endWrites' | 'clear'
  >
  controls: Pick<Controls, 'removeControl' | 'getControl' | 'childrenOf'>
  /** False if the folder may contain other things than the build. */
  ownsFolder(control: Control): Promise<boolean>
  findFolder: FindFolder
  /** Null if the backend does not know the build, or cannot be reached. */
  fetchManifest(controlId: string): Promise<BuildInfoManifest | null>
  platform: NodePlatform
  heldBuilds: HeldBuilds
  clock: Clock
}

interface Build {
  controller: UninstallController
  control: Control
  progress: ProgressRecord
}

interface Begun {
  control: Control
  /** Resolves to false if some of the build is left. */
  ended: Promise<boolean>
}

export function makeRemovals(parts: RemovalsParts): Removals {
  const { events, progressCache, controls, ownsFolder, findFolder, platform, heldBuilds, clock } = parts
  const { uninstallMap } = parts.locks
  const running = new Map<string, Promise<unknown>>()

  async function begin(request: UninstallRequest): Promise<Result<string, Begun>> {
    const { controlId } = request
    const refuse = (reason: string) => left(`Skip uninstall controlId: ${controlId}, ${reason}`)
    const isEmptied = await replaceLostProgress(controlId)
    const tree = await parts.states.makeDownloadStateTree(controlId)
    const { control } = tree.own
    if (control && isEmptied) return right({ control, ended: forget(control).then(() => true) })
    const canUninstall = ControlRule.canUninstall(tree)
    if (!control || !canUninstall) return refuse(`ControlRule.canUninstall: ${canUninstall}`)
    const progress = progressCache.loadImmediate(control)
    if (!progress) return refuse('progress is empty')

    const build = { controller: new UninstallController(), control, progress }
    const childIds = tree.children.map((child) => child.controlId)
    const working = uninstallMap.run(controlId, build.controller, async () => {
      // A build's DLC is removed or forgotten with it.
      const isWithoutDLC = await removeChildren(childIds, request)
      const isGone = (request.isKeepBuildBinary || (await removeBuild(build, request))) && isWithoutDLC
      if (isGone) events.uninstallation.emit('uninstalled', controlId)
      return isGone
    })
    if (!working) return refuse('uninstalling is empty')
    const ended = working.then(async (isGone) => {
      if (isGone) await forget(control)
      return isGone
    })
    remember(controlId, ended)
    return right({ control, ended })
  }

  /**
   * A build cannot be removed without its progress record, so a lost one is made again from the manifest: from the one
   * beside the build, or from the backend's. True if nothing is left to remove.
   */
  async function replaceLostProgress(controlId: string): Promise<boolean> {
    const tree = await parts.states.makeDownloadStateTree(controlId)
    const { control } = tree.own
    if (!control || !hasLostProgress(tree, progressCache)) return false
    // The hub has ended after it had removed the files, but before it could forget the build.
    if (await deleteDirIfEmpty(control.appDirectory)) return true
    if (!existsSync(control.appDirectory)) return false
    const { value: saved } = await loadManifest(control)
    const manifest = saved ?? (await parts.fetchManifest(controlId))
    if (manifest) await replaceRecord(progressCache, control, manifest)
    return false
  }

  function forget(control: Control): Promise<void> {
    progressCache.clear(control)
    return controls.removeControl(control.controlId)
  }

  function remember(controlId: string, ended: Promise<unknown>): void {
    running.set(controlId, ended)
    const end = () => void running.delete(controlId)
    ended.then(end, end)
  }

  /** False if some DLC is left. */
  async function removeChildren(
    childIds: string[],
    { isKeepBuildBinary }: UninstallRequest,
  ): Promise<boolean> {
    const begun = await Promise.all(childIds.map((controlId) => begin({ controlId, isKeepBuildBinary })))
    const ends = await Promise.all(begun.filter(isRight).map((child) => child.right.ended))
    return !ends.includes(false)
  }

  /** False if it was stopped, or if files of the build could not be removed. */
  async function removeBuild(build: Build, { isRemoveAll }: UninstallRequest): Promise<boolean> {
    const { controller, control, progress } = build
    const mark = await markBroken(build)
    if (mark === 'refused') {
      void heldBuilds.note({ controlId: control.controlId, folder: control.appDirectory })
      return false
    }
    await progressCache.endWrites(control)
    await spareSharedFiles(parts, control, progress)
    // DLC is in the folder of its game, so only its own files are removed.
    const isWholeFolder = !control.parentControlId && (isRemoveAll || platform === 'darwin')
    // If the folder is a link, only the link would be removed, and the build behind it would stay.
    const isLink = (await lstat(control.appDirectory).catch(() => null))?.isSymbolicLink()
    const isGone =
      isWholeFolder && !isLink && (await ownsFolder(control))
        ? await removeFolder(control, clock)
        : await uninstall(build)
    // If the drive has been disconnected in the meantime, all files only seem to be gone.
    if (isGone) return (await findFolder(control.appDirectory)) !== 'out of reach'
    if (controller.active) {
      await progressCache.hardSync(control, progress)
      void heldBuilds.note({ controlId: control.controlId, folder: control.appDirectory })
    } else if (mark === 'unsaved') {
      // The removed files may have made room for the record.
      await markBroken(build)
    }
    return false
  }

  /**
   * If the hub ends during the removal, the remaining files must not count as a playable build. A full disk has no
   * room for a new record beside the old one, so the old one is deleted: a build without a record cannot be played
   * either.
   */
  async function markBroken({ control, progress }: Build): Promise<'saved' | 'unsaved' | 'refused'> {
    const { status } = progress
    const save = async () => (await progressCache.hardSync(control, progress)).error === null
    progress.status = 'broken'
    if (await save()) return 'saved'
    try {
      await rm(resolveProgressPath(control), { force: true })
    } catch {
      // Another program has locked the record. The build is still complete.
      progress.status = status
      return 'refused'
    }
    return (await save()) ? 'saved' : 'unsaved'
  }

  return {
    async uninstall(request) {
      const { controlId } = request
      const logError = (error: unknown) => {
        const message = { info: 'uninstall catch error', error, controlId }
        downloadLog.error('uninstall', message)
      }
      try {
        const begun = await begin(request)
        if (begun._tag === 'Left') return begun
        begun.right.ended.catch(logError)
        return right(begun.right.control)
      } catch (error) {
        logError(error)
        return left(error)
      }
    },
    removalOf: (controlId) => running.get(controlId)?.catch(() => {}) ?? null,
    async stopRemovals() {
      for (const controller of uninstallMap.mapLock.values()) controller.emit('stop', null)
      await Promise.allSettled(running.values())
    },
  }
}

/**
 * False if some of it could not be removed. The build's records are removed last, because an interrupted removal
 * cannot be repeated without them.
 */
async function removeFolder({ appDirectory, controlId }: Control, clock: Clock): Promise<boolean> {
  const list = () => readdir(appDirectory).catch(() => [])
  const remove = (place: string) =>
    removePatiently(place, { clock }).then(
      () => true,
      () => false,
    )
  const names = (await list()).filter((name) => !name.startsWith(`${controlId}.`))
  const areGone = await Promise.all(names.map((name) => remove(path.join(appDirectory, name))))
  if (areGone.includes(false)) return false
  await remove(appDirectory)
  // Windows keeps the folder itself while it is the current folder of a terminal.
  return (await list()).length === 0
}
