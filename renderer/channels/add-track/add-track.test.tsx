import { expect, test, vi } from 'vitest'

import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { click, find, findAll } from '../../widgets/testing.tsx'
import { channels } from '../channels.tsx'
import { providers } from '../testing/installed-builds.ts'

async function choose(field: string, option: string) {
  find('[role=combobox]', field).dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await vi.waitFor(() => {
    const options = findAll('[role=option]').map((row) => [row.textContent, row] as const)
    click(options.find(([text]) => text.startsWith(option))![1])
  }, 20_000)
}

async function openNightly() {
  const { studio, open } = await startScreenTest()
  const { world, faults } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  comet.build({ platform: 'windows', name: 'comet-7-windows' })
  const build = comet.build({ platform: 'linux', name: 'comet-7' })
  const nightly = comet.channel('Nightly').subscribe(ada)
  const at = `/games/${comet.id}/channels/distribution/${nightly.id}`
  return { world, faults, build, nightly, page: await open(channels, { as: ada, at, providers }) }
}

test('no track is added to a channel that a colleague has just archived', async () => {
  const { world, nightly, page } = await openNightly()
  await page.press('Add track')
  await page.types('*Track name', 'Desktop')
  await choose('*Platform', 'Linux')
  nightly.row.archived = true
  await page.press('Add')
  await page.sees('A colleague has changed this meanwhile')
  await page.find('Unarchive')
  expect(world.tracks).toEqual([])
})

test('when only the first build fails, the second try adds it without creating another track', async () => {
  const { world, faults, build, page } = await openNightly()
  await page.press('Add track')
  await page.types('*Track name', 'Desktop')
  await choose('*Platform', 'Linux')
  await choose('Version', '1.0')
  await choose('Build', 'comet-7')
  faults.next('POST */tracks/*/builds', { status: 500 })
  await page.press('Add')
  await page.sees('the studio was told to fail')
  await page.press('Add')
  await page.sees('Desktop created')
  expect(world.tracks.map(({ name, builds }) => [name, builds[0]?.build_id])).toEqual([['Desktop', build.id]])
})
