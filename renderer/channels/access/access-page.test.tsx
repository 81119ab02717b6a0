import { expect, test, vi } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'

test('an administrator finds a private channel and gives an outsider access', async () => {
  const { studio, open } = await startScreenTest()
  tenantOf(studio.world).featureFlags.kelvo_connect = true
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  comet.channel('Nightly')
  const press = comet.channel('Press', { public: false, created_by: ada.userId, external_share: false })
  comet.channel('Old fair', { public: false, archived: true })

  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${press.id}` })
  await page.sees('Subscribe')
  // A colleague renames the channel.
  Object.assign(press.row, { name: 'Press tour', updated_at: studio.world.time(-1) })
  await page.press('Access')
  await page.sees('Press tour')
  await page.seesNot('Old fair')
  await page.press('Channel: All')
  await page.press('Show archived channels')
  await page.sees('Old fair')

  await page.types('Search', 'Nowhere')
  await page.sees('No results found')
  await page.types('Search', 'Pre')
  await page.seesNot('Old fair')
  await page.press('Edit access')
  await page.types('Add people and groups', 'lena@press.example')
  await page.choose('External User')
  await page.press('Add')
  await page.sees('Success Assign Access')
  expect(press.row).toMatchObject({ external_share: true, name: 'Press tour' })
  expect(studio.requests.filter(({ path }) => path.endsWith('/share'))).toMatchObject([{ status: 204 }])
})

test('removing somebody from one of many channels does not reload the whole list', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  for (let at = 1; at <= 45; at++) comet.channel(`Channel ${at}`, { public: false })
  comet
    .channel('Press', { public: false })
    .admit(studio.world.member('Luis Ferreira'), studio.world.member('Mina'))
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/access?sort=name:asc` })
  const countOf = (name: string) =>
    [...document.querySelectorAll('tr')]
      .find(({ textContent }) => textContent.includes(name))
      ?.querySelector('.isNumber')?.textContent
  await vi.waitFor(() => expect(countOf('Press')).toBe('2'))

  const known = studio.requests.length
  const row = [...document.querySelectorAll('tr')].find(({ textContent }) => textContent.includes('Press'))
  row!.querySelector('button')!.click()
  await page.press('Remove Luis Ferreira')
  await page.press('Delete')
  await vi.waitFor(() => expect(countOf('Press')).toBe('1'))
  expect(studio.requests.slice(known).filter(({ path }) => path.includes('/discovers'))).toEqual([])
})

test('a channel that a colleague has deleted disappears from the list when its access is changed', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  comet.channel('Press', { public: false }).admit(studio.world.member('Luis Ferreira'))
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/access` })
  await page.press('Edit access')
  await page.press('Remove Luis Ferreira')
  studio.world.channels = []
  await page.press('Delete')
  await vi.waitFor(() => expect(document.querySelector('main')?.textContent).not.toContain('Press'))
})
