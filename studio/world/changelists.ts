import type { Changelist, Version } from './rows.ts'
import type { World } from './world.ts'

/** Records the source change from which the version was built. */
export function setChangelist(
  world: World,
  version: Version,
  author: string,
  description: string,
): Changelist {
  const time = world.time()
  return (version.changelist = {
    id: (version.changelist?.id ?? 0) + 1,
    author,
    description,
    game_version_id: version.id,
    time,
    created_at: time,
    updated_at: time,
    deleted_at: null,
  })
}
