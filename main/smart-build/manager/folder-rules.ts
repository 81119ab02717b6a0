/** Where a smart build may be put, and when a folder is free for it. */
import path from 'node:path'

import { isOnlyTheHubs } from '../../frame/data-folders/own-folders.ts'
import type { SmartBuildManagerOptions, SmartBuildState } from './state.ts'

export type FolderRules = ReturnType<typeof makeFolderRules>

export function makeFolderRules(
  { removals }: SmartBuildState,
  { machine, usedFolders }: SmartBuildManagerOptions,
) {
  const usersOf = (folder: string, controlId: string) => usedFolders.findUsers(folder, controlId)

  return {
    /** Two builds in one folder would overwrite each other. One that is just being removed gives way. */
    mayTake: (folder: string, controlId: string): boolean =>
      path.isAbsolute(folder) && usersOf(folder, controlId).every((user) => removals.has(user)),
    /** False when other things than the build may lie in its folder. */
    ownsFolder: async (folder: string, controlId: string): Promise<boolean> =>
      usersOf(folder, controlId).length === 0 && isOnlyTheHubs(folder, machine),
    /** Resolves once no removal empties the folder any more, however it ended. */
    async emptied(folder: string, controlId: string): Promise<void> {
      for (const user of [controlId, ...usersOf(folder, controlId)]) {
        await removals.get(user)?.catch(() => {})
      }
    },
  }
}
