import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'

/** Under which the studio registers its PS5 devkits. Undefined until the platforms are known. */
export const usePS5PlatformId = (): number | undefined =>
  usePlatforms().data.find(({ name }) => name.toLowerCase() === 'ps5')?.id
