/** Which build uses which folder, for both installers. Two builds in one folder would overwrite each other. */
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { pathKey } from '../../files/inside.ts'
import { service } from '../../frame/hub.ts'
import { areNested, pathRulesOf } from './nesting.ts'

export interface UsedFolder {
  controlId: string
  folder: string
}

export interface UsedFolders {
  /** `list` is called again for every search. */
  add(list: () => readonly UsedFolder[]): Unsubscribe
  /** The other controls whose folder is this one, inside it or around it. */
  findUsers(folder: string, controlId: string): string[]
  /**
   * Only the other controls with exactly this folder. Earlier versions of the hub could install two builds into one.
   */
  findSharers(folder: string, controlId: string): string[]
  /** Any one of all users, or null if the folder is free. */
  findUser(folder: string, controlId: string): string | null
}

export const usedFolders = service<UsedFolders>('used folders')

export function makeUsedFolders(platform: NodePlatform): UsedFolders {
  const lists = new Set<{ list: () => readonly UsedFolder[] }>()
  const rules = pathRulesOf(platform)
  const normalize = (folder: string) => pathKey(rules.resolve(folder), platform)

  function findOthers(controlId: string, isInTheWay: (folder: string) => boolean): string[] {
    const others = [...lists].flatMap(({ list }) => list()).filter((used) => used.controlId !== controlId)
    return others.filter(({ folder }) => isInTheWay(normalize(folder))).map((used) => used.controlId)
  }

  function findUsers(folder: string, controlId: string): string[] {
    const wanted = normalize(folder)
    return findOthers(controlId, (used) => areNested(wanted, used, platform))
  }

  return {
    add(list) {
      const entry = { list }
      lists.add(entry)
      return () => void lists.delete(entry)
    },
    findUsers,
    findSharers(folder, controlId) {
      const wanted = normalize(folder)
      return findOthers(controlId, (used) => used === wanted)
    },
    findUser: (folder, controlId) => findUsers(folder, controlId)[0] ?? null,
  }
}
