/** Decides which folder a smart build may use, and when it is free. */
import path from 'node:path'

import { isOnlyTheHubs } from '../../frame/data-folders/own-folders.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'

export type FolderRules = ReturnType<typeof makeFolderRules>

export function makeFolderRules(
  { removals }: SmartBuildManagerState,
  { machine, usedFolders, smartBuildControlBindingMap: bindings }: SmartBuildManagerOptions,
) {
  const usersOf = (folder: string, controlId: string) => usedFolders.findUsers(folder, controlId)
  /** By control: the builds that were still being removed from its folder when the control was allowed to use it. */
  const leaving = new Map<string, readonly string[]>()

  return {
    /**
     * Two builds in one folder would overwrite each other. A build that is already being removed does not count, but is
     * noted: `emptied` later checks that it is gone.
     */
    mayTake(folder: string, controlId: string): boolean {
      const users = usersOf(folder, controlId)
      if (!path.isAbsolute(folder) || !users.every((user) => removals.has(user))) return false
      leaving.set(controlId, users)
      return true
    },
    /** True when another build is installed in the same folder, as earlier versions of the hub allowed. */
    isShared: (folder: string, controlId: string): boolean =>
      usedFolders.findSharers(folder, controlId).some((user) => bindings.getById(user)?.staged ?? true),
    /** False if the folder may contain other things than the build. */
    ownsFolder: async (folder: string, controlId: string): Promise<boolean> =>
      usersOf(folder, controlId).length === 0 && isOnlyTheHubs(folder, machine),
    /**
     * Waits until no build is being removed from the folder any more. False if a removal has failed, so that another
     * build still uses the folder.
     */
    async emptied(folder: string, controlId: string): Promise<boolean> {
      for (const user of [controlId, ...usersOf(folder, controlId)]) {
        await removals.get(user)?.catch(() => {})
      }
      const before = leaving.get(controlId)
      leaving.delete(controlId)
      return !usersOf(folder, controlId).some((user) => before?.includes(user))
    },
  }
}
