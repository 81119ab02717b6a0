import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'

/** Returns the id under which the studio registers PS5 devkits. Undefined until the platforms are loaded. */
export const usePS5PlatformId = (): number | undefined =>
  usePlatforms().data.find(({ name }) => name.toLowerCase() === 'ps5')?.id
