import { expect, test, vi } from 'vitest'

import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'

const shownChannels = () =>
  [...document.querySelectorAll('aside a[href*="/channels/"]')].map((link) => link.textContent).slice(1)

async function startWithComet() {
  const hub = await startScreenTest()
  const ada = hub.studio.world.member('Ada Brandt', 'admin')
  const comet = hub.studio.world.game('Comet')
  localStorage.removeItem('sidebar-expanded')
  return { ...hub, ada, comet }
}

test("the sidebar lists the member's channels in groups, sorted by name, and remembers open groups", async () => {
  const { studio, open, ada, comet } = await startWithComet()
  for (const name of ['beta', 'alpha 2', 'Alpha']) comet.channel(name).subscribe(ada)
  comet.channel('Long ago', { archived: true }).subscribe(ada)
  comet.channel('Unknown', { type: 'playtest' }).subscribe(ada)
  // An invalid value in the storage is ignored.
  localStorage.setItem('sidebar-expanded', '{}')

  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels` })
  await page.sees('DISTRIBUTION3')
  await page.press('DISTRIBUTION3')
  await page.press('ARCHIVED1')
  await page.press('PLAYTEST1')
  await vi.waitFor(() => expect(shownChannels()).toEqual(['Alpha', 'alpha 2', 'beta', 'Long ago']))
  expect(localStorage.getItem('sidebar-expanded')).toBe('["distribution","archived","playtest"]')

  await page.press('beta')
  await vi.waitFor(() =>
    expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe('beta'),
  )

  const mina = studio.world.member('Mina Okafor', 'qa')
  await open(channels, { as: mina, at: `/games/${comet.id}/channels` })
  await page.sees('DISTRIBUTION0')
  expect(document.querySelector('[title="Create a Distribution Channel"]')).toBeNull()
})
