import { buildTargets } from '../../shared/api/builds/build-target.ts'
import type { Platform } from './rows.ts'

/** The backend has one record for each build target, and one for the engine's editor. */
export const platformRows: Platform[] = [...buildTargets, 'windows-editor-ue5::x64'].map((target, at) => {
  const [name = '', architecture = ''] = target.split('::')
  return { id: at + 1, name, architecture, created_at: '2024-01-01T00:00:00.000Z', deleted_at: null }
})

/** "windows" alone means the first architecture. */
export function platformOf(target: string): Platform {
  const platform = platformRows.find(({ name, architecture }) =>
    target.includes('::') ? target === `${name}::${architecture}` : target === name,
  )
  if (!platform) throw new Error(`There is no platform '${target}'`)
  return platform
}
