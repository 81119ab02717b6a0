/** The parts that both build services share. A build belongs to one of the two, depending on its flag. */
import { isSmartBuild } from '../../shared/api/builds/flags.ts'
import type { BuildContent } from '../world/rows.ts'
import type { World } from '../world/world.ts'

export const isSmart = (world: World, buildId: string): boolean =>
  isSmartBuild(world.builds.find(({ id }) => id === buildId) ?? {})

export function contentOf(world: World, buildId: string, kind: 'plain' | 'smart'): BuildContent | undefined {
  return isSmart(world, buildId) === (kind === 'smart') ? world.contents.get(buildId) : undefined
}
