import { expect, test, vi } from 'vitest'

import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'

test('only those who may see a private channel can be invited, and failed invitations are named', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const [ada, luis] = [world.member('Ada Brandt', 'admin'), world.member('Luis Ferreira', 'user')]
  const ravi = Object.assign(world.member('Ravi Menon', 'qa'), { emailAddress: '' })
  world.member('Mina Okafor', 'qa')
  const comet = world.game('Comet')
  const nightly = comet.channel('Nightly', { public: false })
  nightly.subscribe(ada)
  nightly.admit(luis, world.group('Testers', [ravi]))
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })

  await page.press('1 subscriber(s)')
  studio.faults.next('GET */viewers', { status: 400 })
  await page.press('Invite subscribers')
  await page.press('Refresh')
  await page.types('Search people or group', 'Mina')
  // The search matches nobody with access, so everybody with access is listed again.
  await page.sees('Luis Ferreira')
  await page.sees('Testers')
  expect(document.body.textContent).not.toContain('Mina Okafor')
  await page.types('Search people or group', 'Testers')
  await page.choose('Testers')
  studio.faults.next('POST */invites', { cutAfterBytes: 0 })
  await page.press('Send invitation')
  await page.sees('The invitation may have been sent anyway.')
  await page.press('Send invitation')
  await page.sees('Failed to invite Ravi Menon')
})

test('a long list of subscribers only renders those in sight, and the search finds the others', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const testers = Array.from({ length: 150 }, (_, at) => world.member(`Tester ${at}`))
  const nightly = comet.channel('Nightly').subscribe(ada, ...testers)
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })
  await page.press('151 subscriber(s)')
  const list = await vi.waitFor(() => {
    const found = document.querySelector('[role=dialog] ul')
    expect(found).not.toBeNull()
    return found!
  })
  expect(list.querySelectorAll('li').length).toBeLessThan(50)
  await page.types('Search people', 'Tester 149')
  await vi.waitFor(() => expect(list.textContent).toBe('Tester 149tester.149@northlight.example'))
})
