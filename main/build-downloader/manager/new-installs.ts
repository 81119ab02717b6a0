/**
 * Builds that are being installed for the first time. Nobody knows their controls before the preparation has ended, so
 * it is noted here which folder each has taken, and what a hub that is killed meanwhile has left there.
 */
import { rmdir } from 'node:fs/promises'
import path from 'node:path'

import type { Clock } from '../../../shared/core/clock.ts'
import { list } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { ControlCodec } from '../../../shared/installers/control.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { makeStoreFile } from '../../files/store-file.ts'
import { removeRecords } from '../stores/control-files.ts'
import type { UsedFolders } from '../folders/folders.ts'
import type { DownloaderPaths } from '../stores/paths.ts'
import type { Controls } from './controls.ts'

const FILE_NAME = 'dbNewInstalls.json'

export interface NewInstalls {
  /** False when another build uses the folder. Waits for one that is just being removed. */
  begin(control: Control): Promise<boolean>
  end(control: Control): void
  /** Their folders are in use, too. */
  list(): Control[]
  /** For the start: removes what a killed hub has left of them. */
  removeLeftovers(): Promise<void>
}

interface NewInstallsParts {
  paths: DownloaderPaths
  clock: Clock
  controls: Pick<Controls, 'getControl'>
  usedFolders: Pick<UsedFolders, 'findUser'>
  /** Null when the build is not being removed. */
  removalOf(controlId: string): Promise<unknown> | null
}

export function makeNewInstalls({
  paths,
  clock,
  controls,
  usedFolders,
  removalOf,
}: NewInstallsParts): NewInstalls {
  const running = new Map<string, Control>()
  const main = () => path.join(paths.getDownloadManagerDataDir(), FILE_NAME)
  const storage = makeStoreFile(list(ControlCodec), { main }, clock)
  // An attempt that begins must not lose its records to the end of the one before it.
  const cleanInTurn = inTurn()

  function save(): Promise<void> {
    storage.save([...running.values()])
    return storage.settled()
  }

  async function removeUnlessKnown(control: Control): Promise<void> {
    if (controls.getControl(control.controlId)) return
    await removeRecords(control).catch(() => {})
    // Only an empty folder goes.
    await rmdir(control.appDirectory).catch(() => {})
  }

  return {
    list: () => [...running.values()],
    async begin(control) {
      const { appDirectory, controlId } = control
      // An empty path would stand for whatever folder the hub was started in.
      if (!path.isAbsolute(appDirectory)) return false
      await cleanInTurn(() => {})
      const findUser = () => usedFolders.findUser(appDirectory, controlId)
      for (let user = findUser(); user !== null; user = findUser()) {
        const removal = removalOf(user)
        if (!removal) return false
        await removal
      }
      // Nothing may wait between the question and the taking: another install could ask as well.
      if (running.has(controlId)) return false
      running.set(controlId, control)
      await save()
      return true
    },
    end(control) {
      running.delete(control.controlId)
      void cleanInTurn(async () => {
        await removeUnlessKnown(control)
        await save()
      })
    },
    async removeLeftovers() {
      const leftovers = (await storage.load()) ?? []
      await Promise.all(leftovers.map(removeUnlessKnown))
      if (leftovers.length > 0) await save()
    },
  }
}
