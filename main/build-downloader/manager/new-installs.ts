/**
 * Builds that are being installed for the first time. Their controls are saved only after the preparation. Until then,
 * this list shows which folders they use, and what has to be cleaned up if the hub is killed.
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
  /** Reserves the folder. False if another build uses it, but waits first if that build is being removed. */
  begin(control: Control): Promise<boolean>
  end(control: Control): void
  /** The builds that are being installed for the first time. Their folders count as used. */
  list(): Control[]
  /** For the start of the hub: removes what is left of first installs if it was killed. */
  removeLeftovers(): Promise<void>
}

interface NewInstallsParts {
  paths: DownloaderPaths
  clock: Clock
  controls: Pick<Controls, 'getControl'>
  usedFolders: Pick<UsedFolders, 'findUser'>
  /** Null if the build is not being removed. */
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
  // Otherwise, cleaning up after one attempt could remove the records of the next.
  const cleanInTurn = inTurn()

  function save(): Promise<void> {
    storage.save([...running.values()])
    return storage.settled()
  }

  async function removeUnlessKnown(control: Control): Promise<void> {
    if (controls.getControl(control.controlId)) return
    await removeRecords(control).catch(() => {})
    // Removes the folder only if it is empty.
    await rmdir(control.appDirectory).catch(() => {})
  }

  return {
    list: () => [...running.values()],
    async begin(control) {
      const { appDirectory, controlId } = control
      // An empty path would mean the folder in which the hub was started.
      if (!path.isAbsolute(appDirectory)) return false
      await cleanInTurn(() => {})
      const findUser = () => usedFolders.findUser(appDirectory, controlId)
      for (let user = findUser(); user !== null; user = findUser()) {
        const removal = removalOf(user)
        if (!removal) return false
        await removal
      }
      // There must be no `await` between checking the folder and reserving it, because another install could reserve
      // it as well.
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
