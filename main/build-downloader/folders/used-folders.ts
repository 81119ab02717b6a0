/** Which build lies in which folder, over both installers: two in one folder would overwrite each other. */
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
  /** The list is asked for at every question. */
  add(list: () => readonly UsedFolder[]): Unsubscribe
  /** The other controls whose folder is this one, lies in it or holds it. */
  findUsers(folder: string, controlId: string): string[]
  /** One of them, or null when the folder is free. */
  findUser(folder: string, controlId: string): string | null
}

export const usedFolders = service<UsedFolders>('used folders')

export function makeUsedFolders(platform: NodePlatform): UsedFolders {
  const lists = new Set<{ list: () => readonly UsedFolder[] }>()
  const rules = pathRulesOf(platform)
  const normalize = (folder: string) => pathKey(rules.resolve(folder), platform)

  function findUsers(folder: string, controlId: string): string[] {
    const wanted = normalize(folder)
    const isInTheWay = (used: UsedFolder) =>
      used.controlId !== controlId && areNested(wanted, normalize(used.folder), platform)
    const all = [...lists].flatMap(({ list }) => list())
    return all.filter(isInTheWay).map((used) => used.controlId)
  }

  return {
    add(list) {
      const entry = { list }
      lists.add(entry)
      return () => void lists.delete(entry)
    },
    findUsers,
    findUser: (folder, controlId) => findUsers(folder, controlId)[0] ?? null,
  }
}
