import type { Platform } from '../../../shared/api/builds/records.ts'
import { platformHelper } from '../../foundation/platforms/platforms.ts'
import type { SetupGameOption } from './setup-form.ts'

/**
 * Each platform once, with its x64 record if there is one, since the guide registers builds for x64. Editors are the
 * studio's own tools, so no game is made for them.
 */
export function offerPlatforms(platforms: readonly Platform[]): SetupGameOption[] {
  const forGames = platforms.filter(({ name }) => !name.includes('editor'))
  return [...Map.groupBy(forGames, ({ name }) => name)].map(([value, records]) => ({
    value,
    label: platformHelper.getPlatformName(value),
    platformId: (records.find(({ architecture }) => architecture === 'x64') ?? records[0]!).id,
  }))
}
