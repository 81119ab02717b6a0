import type { Track } from '../../../shared/api/tracks/records.ts'
import { PLATFORM } from '../../foundation/platforms/platforms.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'

/** Props for `GameInstallationPlatformInfo`. Null until the platforms have loaded. */
export function usePlatformOf({ platform_id }: Pick<Track, 'platform_id'>) {
  const platforms = usePlatforms()
  const platform = platforms.data.find(({ id }) => id === platform_id)
  if (!platform) return null
  const hasSeveral = platform.name === PLATFORM.android || platform.name === PLATFORM.macOS
  return {
    platformName: platform.name.replace('-editor', ''),
    platformArch: hasSeveral ? platform.architecture : undefined,
  }
}
