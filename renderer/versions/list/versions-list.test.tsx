import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { versions } from '../versions.tsx'

async function startWithVersions(count: number) {
  const hub = await startScreenTest()
  const { world, requests } = hub.studio
  const comet = world.game('Comet')
  for (let at = 1; at <= count; at++) {
    const created_at = world.time(at / 24)
    comet.version(`0.${at}`, { created_at }).build({ platform: 'windows', name: `Comet ${at}` })
  }
  /** Returns the list requests since the last call. */
  let seen = 0
  const questions = () => {
    const asked = requests
      .slice(seen)
      .filter(({ method, path }) => method === 'GET' && path.endsWith('/versions'))
    seen = requests.length
    return asked.map(({ query }) =>
      [query['offset'], query['search'] ?? '-', query['platformId'] ?? '-', query['sortBy']].join(' '),
    )
  }
  return { ...hub, comet, questions, at: generatePath(gamePath.versions, { gameId: comet.id }) }
}

test('a member finds a version by page, platform, name and order', async () => {
  const { studio, open, at, questions } = await startWithVersions(21)
  const mina = studio.world.member('Mina Okafor', 'qa')
  const page = await open(versions, { as: mina, at })
  await page.sees('of 2')
  expect(questions()).toEqual(['0 - - created_at:desc'])
  await page.press('Next page')
  await page.sees('0.21')

  await page.press('Sort by: Newest')
  await page.press('Name')
  await page.sees('Sort by: Name')
  await page.find('Previous page')
  await page.types('Page', 'two\n')
  await page.types('Page', '0\n')
  await page.sees('0.20')
  expect(questions()).toEqual([
    '20 - - created_at:desc',
    '20 - - version_string:asc',
    '0 - - version_string:asc',
  ])

  await page.types('Search', 'nowhere')
  await page.sees('No results found')
  await page.types('Search', ' 0.7 ')
  await page.sees('0.7')
  await page.sees('of 1')
  // The next visit keeps everything but the search.
  await open(versions, { as: mina, at })
  await page.sees('Sort by: Name')
  await page.sees('of 2')
  expect(questions()).toEqual([
    '0 nowhere - version_string:asc',
    '0 0.7 - version_string:asc',
    '0 - - version_string:asc',
  ])
})

test.each([
  ['another page', ['Next page']],
  ['another order', ['Sort by: Newest', 'Name']],
  ['another platform', ['Select platform', 'Windows (x64)']],
  ['other dates', ['Date: Last 14 days', 'Last 30 days']],
])('the list starts at its top again with %s', async (_, presses) => {
  const { studio, open, at } = await startWithVersions(21)
  const page = await open(versions, { as: studio.world.member('Mina Okafor', 'qa'), at })
  await page.sees('of 2')
  const list = document.querySelector('.tableScroller')!
  list.scrollTop = 200
  for (const name of presses) await page.press(name)
  await vi.waitFor(() => expect(list.scrollTop).toBe(0))
})

test('the last page opens when the current one no longer exists', async () => {
  const { studio, open, at, comet } = await startWithVersions(20)
  comet.version('0.0.1', { created_at: studio.world.time(1) }).build({ platform: 'linux' })
  const page = await open(versions, { as: studio.world.member('Ada Brandt', 'admin'), at })
  await page.press('Next page')
  await page.sees('0.0.1')
  await page.press('Select platform')
  await page.press('Linux (x64)')
  await page.sees('of 1')
  await page.sees('0.0.1')
  await page.press('Linux (x64)')
  await page.press('Next page')
  await page.sees('0.0.1')
  await page.press('Actions')
  await page.press('Delete')
  await page.press('Delete')
  await page.sees('0.20')
})

test('an administrator deletes a version, unless it is the default one', async () => {
  const { studio, open, at, comet } = await startWithVersions(1)
  const ada = studio.world.member('Ada Brandt', 'admin')
  comet.version('demo', { is_default: true, created_at: studio.world.time(1) }).build({ platform: 'windows' })
  const page = await open(versions, { as: ada, at })
  await page.press('Actions')
  expect(document.querySelectorAll('button[aria-label=Actions]')).toHaveLength(1)
  await page.press('Delete')
  await page.sees('Are you sure you want to proceed?')
  studio.faults.next('DELETE /profiling/namespaces/*/games/*/versions/*', { status: 400 })
  await page.press('Delete')
  await page.seesNot('Are you sure you want to proceed?')
  await page.sees('0.1')

  // A colleague adds a build to the version while the question is open.
  await page.press('Actions')
  await page.press('Delete')
  comet.version('0.1').build({ platform: 'linux' })
  await page.press('Delete')
  await page.sees('A colleague has changed this meanwhile')
  await vi.waitFor(() => expect(document.querySelector('td.isNumber')?.textContent).toBe('2'))

  await page.press('Actions')
  await page.press('Delete')
  await page.press('Delete')
  await page.sees('Successfully deleted!')
  await page.seesNot('0.1')
})

test('members with the user role have no access', async () => {
  const { studio, open, at } = await startWithVersions(1)
  const page = await open(versions, { as: studio.world.member('Luis Ferreira', 'user'), at })
  await page.sees('Access Denied')
  await page.press('Close')
  await page.sees('/channels')
})
