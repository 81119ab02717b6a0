import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { providers } from '../../channels/testing/installed-builds.ts'
import { versionPath } from '../../foundation/vocabulary/hub-routes.ts'
import { LinkFollower, links } from '../../page-shell/links/links.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { versions } from '../versions.tsx'

async function startWithVersion() {
  const hub = await startScreenTest()
  const comet = hub.studio.world.game('Comet')
  const version = comet.version('0.9')
  const at = generatePath(versionPath, { gameId: comet.id, versionId: version.id })
  return { ...hub, comet, version, at }
}

test('a link highlights its build, or is dropped when there is none', async () => {
  const { studio, open, openLink, comet, version, at } = await startWithVersion()
  const mina = studio.world.member('Mina Okafor', 'qa')
  const calls = (name: string) =>
    vi.waitFor(() => expect(document.querySelector('[class*=highlightCard]')?.textContent).toContain(name))
  const first = version.build({ name: 'Comet for links' })
  const page = await open([versions, links], {
    as: mina,
    at: `${at}?buildId=${first.id}`,
    providers: [LinkFollower, ...providers],
  })
  await page.sees('1 Builds')
  await calls('Comet for links')

  const follow = (buildId: string) =>
    openLink(
      `kelvo-hub://redirect-page/games/${comet.id}/versions/${version.id}/builds/${buildId}?redirectTo=build`,
    )
  // This build is newer than the page's list.
  follow(version.build({ name: 'Comet just uploaded' }).id)
  await calls('Comet just uploaded')
  follow('gone')
  await page.sees('Build not found.')
})

test('members can filter by the kind of build if the version has both', async () => {
  const { studio, open, version, at } = await startWithVersion()
  const mina = studio.world.member('Mina Okafor', 'qa')
  const plain = version.build({ name: 'Comet in files' })
  const start = (address: string) => open([versions], { as: mina, at: address, providers })
  let page = await start(at)
  await page.sees('Comet in files')
  await page.seesNot('Regular Builds')

  version.build({ name: 'Comet in parts', smart: true })
  page = await start(at)
  await page.sees('Comet in parts')
  await page.press('Smart Builds BETA')
  await page.seesNot('Comet in files')
  await page.sees('Comet in parts')
  await page.press('Regular Builds')
  await page.seesNot('Comet in parts')
  await page.press('All')
  await page.sees('Comet in parts')

  page = await start(`${at}?buildId=${plain.id}`)
  await page.press('Smart Builds BETA')
  await page.sees('Comet in files')
})

test.each(['an administrator', 'a colleague'])('%s deletes a build, and its card disappears', async (who) => {
  const { studio, open, version, at } = await startWithVersion()
  const ada = studio.world.member('Ada Brandt', 'admin')
  version.build({ name: 'Comet to delete' })
  const page = await open(versions, { as: ada, at, providers })
  await page.sees('Comet to delete')
  await page.press('Actions')
  await page.press('Delete')
  await page.sees('Are you sure you want to proceed?')
  if (who === 'a colleague') studio.world.builds = []
  await page.press('Delete')
  if (who === 'a colleague') {
    await page.sees('Unable to delete')
    await page.press('Cancel')
  }
  await page.sees('No available build yet')
})

test('a build that a colleague has just renamed is not deleted', async () => {
  const { studio, open, version, at } = await startWithVersion()
  const build = version.build({ name: 'Comet to delete' })
  const page = await open(versions, { as: studio.world.member('Ada Brandt', 'admin'), at, providers })
  await page.sees('Comet to delete')
  await page.press('Actions')
  await page.press('Delete')
  await page.sees('Are you sure you want to proceed?')
  build.row.build_name = 'Comet for the fair'
  await page.press('Delete')
  await page.sees('A colleague has changed this meanwhile')
  await page.sees('Comet for the fair')
  expect(studio.world.builds).toContain(build.row)
})

test('a version that cannot be read shows the error', async () => {
  const { studio, open, at } = await startWithVersion()
  studio.faults.next('GET /profiling/namespaces/*/games/*/versions/*', { status: 400 })
  const page = await open(versions, { as: studio.world.member('Mina Okafor', 'qa'), at, providers })
  await page.sees('Error 400')
  await page.press('Refresh')
  await page.sees('No available build yet')
})
