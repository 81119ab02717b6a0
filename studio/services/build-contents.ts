/** What both build services ask of the stored builds. A build belongs to one of them, as its flag says. */
import type { BuildContent } from '../world/rows.ts'
import type { World } from '../world/world.ts'

const HAS_SMART_BUILD = 1024

export function isSmart(world: World, buildId: string): boolean {
  const build = world.builds.find(({ id }) => id === buildId)
  return build !== undefined && (build.flag & HAS_SMART_BUILD) !== 0
}

export function contentOf(world: World, buildId: string, kind: 'plain' | 'smart'): BuildContent | undefined {
  return isSmart(world, buildId) === (kind === 'smart') ? world.contents.get(buildId) : undefined
}
