/** Named values and files of versions, builds and play sessions, in the backend's own format. */
import { perWorld } from './world.ts'
import type { World } from './world.ts'

export interface Metadata {
  id: string
  build_id: string | null
  game_version_id: string | null
  session_id?: string
  /** For a build's name, this is "build-name". */
  key: string | null
  value: string
  /** For example "buildAttachment". */
  type: string
  filename: string
  header: string
  footer: string
  path: string
  url: string
  created_at: string
  updated_at: string
  deleted_at: string | null
}

/** All records, oldest first. */
export const metadataOf = perWorld((): Metadata[] => [])

export function addMetadata(world: World, fields: Partial<Metadata>): Metadata {
  const metadata: Metadata = {
    id: world.newId('metadata'),
    build_id: null,
    game_version_id: null,
    key: null,
    value: '',
    type: '',
    filename: '',
    header: '',
    footer: '',
    path: '',
    url: '',
    created_at: world.time(),
    updated_at: world.time(),
    deleted_at: null,
    ...fields,
  }
  metadataOf(world).push(metadata)
  return metadata
}
