import path from 'node:path'

/** The absolute path of something below the folder, or null when the given path leads elsewhere. */
export function resolveInside(folder: string, inner: string): string | null {
  const resolved = path.resolve(folder, inner)
  const way = path.relative(folder, resolved)
  const isOutside = way === '' || way === '..' || way.startsWith(`..${path.sep}`) || path.isAbsolute(way)
  return isOutside ? null : resolved
}
