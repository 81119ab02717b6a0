import type { Platform } from './rows.ts'

/** Every target that builds are made for, in the backend's order. */
const targets = [
  'linux-server::x64',
  'linux-server::x32',
  'linux::x64',
  'linux::x32',
  'windows-server::x64',
  'windows-server::x32',
  'windows::x64',
  'windows::x32',
  'xboxonegdk::x64',
  'xsx::x64',
  'ps5::x64',
  'ps4::x64',
  'android::x86_64',
  'android::x86',
  'android::arm64-v8a',
  'android::armeabi-v7a',
  'nintendo-switch::x64',
  'macos::arm64',
  'macos::x64',
  'ios::arm64',
]

export const platforms: Platform[] = targets.map((target, at) => {
  const [name = '', architecture = ''] = target.split('::')
  return { id: at + 1, name, architecture, created_at: '2024-01-01T00:00:00.000Z', deleted_at: null }
})

/** "windows" alone means its first architecture. */
export function platformOf(target: string): Platform {
  const platform = platforms.find(({ name, architecture }) =>
    target.includes('::') ? target === `${name}::${architecture}` : target === name,
  )
  if (!platform) throw new Error(`There is no platform '${target}'`)
  return platform
}
