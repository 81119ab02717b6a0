import { expect, test } from 'vitest'

import { DESKTOP_CONFIG } from './health-entries.tsx'

test('routes of the web console have no leading slash', () => {
  const entries = DESKTOP_CONFIG.healthMainmenuList('g1').flatMap(({ childs }) => childs)
  const routes = entries.map(({ route }) => route)
  expect(routes.filter((route) => route.startsWith('/'))).toEqual([
    '/games/g1/crash',
    '/games/g1/hitches',
    '/games/g1/sessions',
  ])
  expect(routes[0]).toBe('admin/games/g1/dashboard')
  expect(entries.filter(({ isExternal }) => isExternal)).toHaveLength(5)
})
