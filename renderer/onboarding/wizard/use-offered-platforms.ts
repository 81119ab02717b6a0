import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import { offerPlatforms } from '../plan/offered-platforms.ts'

export function useOfferedPlatforms() {
  const { data, ...read } = usePlatforms()
  return { ...read, records: data, options: offerPlatforms(data) }
}
export type OfferedPlatforms = ReturnType<typeof useOfferedPlatforms>
