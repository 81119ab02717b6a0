import type { World } from '../world/world.ts'
import type { Storage } from './storage.ts'

/** What the services know of the studio that they belong to. */
export interface Backend {
  baseUrl: string
  world: World
  storage: Storage
}
