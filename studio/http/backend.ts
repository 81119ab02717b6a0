import type { World } from '../world/world.ts'
import type { Storage } from './storage.ts'

/** The parts of the studio that its services use. */
export interface Backend {
  baseUrl: string
  world: World
  storage: Storage
}
