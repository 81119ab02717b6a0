/** Sample records in the format of the backend. */
import type { BuildWithFlag } from '../../../../shared/api/builds/records.ts'
import type { GameVersion } from '../../../../shared/api/versions/records.ts'

export const sampleBuild = (id: string, flag = 0): BuildWithFlag => ({
  id,
  flag,
  build_name: id,
  game_version_id: 'version',
  platform_name: 'windows',
  platform_id: 1,
  platform_architecture: 'x64',
  is_stable: 'tbd',
  is_active: true,
  created_at: '',
})

export const sampleVersion = (id: string, changes: Partial<GameVersion> = {}): GameVersion => ({
  id,
  version_string: id,
  game_id: 'g',
  created_at: '',
  updated_at: '',
  deleted_at: null,
  selected_profile_name: '',
  total_builds: 1,
  total_crashes: 0,
  total_sessions: 0,
  last_crash_date: '',
  is_default: false,
  ...changes,
})
