import type { Route, StudioService } from './service.ts'

interface Entry {
  segments: string[]
  route: Route
}

export interface RouteMatch {
  route: Route
  path: Record<string, string>
}

/** Finds the route of a request. If several routes match, the one with more fixed segments wins. */
export function makeRouter(services: readonly StudioService[]) {
  const byStart = new Map<string, Entry[]>()
  for (const { routes } of services) {
    for (const [name, route] of Object.entries(routes)) {
      const [method = '', path = ''] = name.split(' ')
      const segments = path.split('/').slice(1)
      const start = `${method} ${segments[0]}`
      byStart.set(start, [...(byStart.get(start) ?? []), { segments, route }])
    }
  }
  for (const entries of byStart.values()) entries.sort(bySpecificity)

  return (method: string, path: string): RouteMatch | null => {
    const segments = path.split('/').slice(1)
    for (const entry of byStart.get(`${method} ${segments[0]}`) ?? []) {
      const names = match(entry.segments, segments)
      if (names) return { route: entry.route, path: names }
    }
    return null
  }
}

const isName = (segment: string) => segment.startsWith('{')
const isTail = (segment: string) => segment.startsWith('{...')

function bySpecificity(a: Entry, b: Entry): number {
  const rank = (segment = '') => (isTail(segment) ? 2 : isName(segment) ? 1 : 0)
  for (let at = 0; at < Math.max(a.segments.length, b.segments.length); at++) {
    const difference = rank(a.segments[at]) - rank(b.segments[at])
    if (difference !== 0) return difference
  }
  return 0
}

function match(pattern: readonly string[], segments: readonly string[]): Record<string, string> | null {
  const names: Record<string, string> = {}
  for (const [at, expected] of pattern.entries()) {
    if (isTail(expected)) {
      names[expected.slice(4, -1)] = segments.slice(at).map(decodeURIComponent).join('/')
      return segments.length > at ? names : null
    }
    const segment = segments[at]
    if (segment === undefined || (segment !== expected && !isName(expected))) return null
    if (isName(expected)) names[expected.slice(1, -1)] = decodeURIComponent(segment)
  }
  return pattern.length === segments.length ? names : null
}
